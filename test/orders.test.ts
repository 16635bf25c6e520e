import { aloneStatus, dockStatus } from '@/pages/order/orderList/sales/statuses'
import { ErrorReply } from '../backoffice/reply.ts'
import { expect, test } from './app.ts'

test('the status of a connected order depends on the delivery steps that the company uses', () => {
  const order = { orderStatus: 1, orderType: 2, outStatus: 3, isTransferWholesale: true, isDeliver: 0, isConfirm: 0 }
  const companies = [
    { isStartDeliver: true, isConfirmReceipt: true },
    { isStartDeliver: true, isConfirmReceipt: false },
    { isStartDeliver: false, isConfirmReceipt: true },
    { isStartDeliver: false, isConfirmReceipt: false },
  ]
  const cases = [
    [{}, '待发货', '待发货', '待收货', '已完成'],
    [{ isDeliver: 2 }, '待发货', '待发货', '待收货', '已完成'],
    [{ isDeliver: 1 }, '待收货', '已完成', '待收货', '已完成'],
    [{ isDeliver: 1, isConfirm: 1 }, '待收货', '已完成', '待收货', '已完成'],
    [{ isDeliver: 1, isConfirm: 2 }, '已完成', '已完成', '已完成', '已完成'],
    [{ orderType: 1 }, '已完成', '已完成', '已完成', '已完成'],
    [{ outStatus: 2 }, '待出库', '待出库', '待出库', '待出库'],
    [{ outStatus: 1 }, '待出库', '待出库', '待出库', '待出库'],
    [{ outStatus: 1, isTransferWholesale: false }, '待转单', '待转单', '待转单', '待转单'],
    [{ orderStatus: 3, outStatus: 1 }, '已作废', '已作废', '已作废', '已作废'],
  ] as const
  for (const [change, ...expected] of cases) {
    const statuses = companies.map((company) => dockStatus({ ...order, ...company, ...change } as never)?.[0])
    expect(statuses, JSON.stringify(change)).toEqual(expected)
  }
})

test('some standalone companies have to accept an order before its review', () => {
  const cases = [
    [{ isAccept: false }, '待审核', '未接单'],
    [{ isAccept: true }, '待审核', '待审核'],
    [{ isDelete: true }, '交易关闭', '交易关闭'],
    [{ orderStatus: 4 }, '待发货', '待发货'],
  ] as const
  for (const [order, ...expected] of cases) {
    const statuses = [false, true].map((accepts) => aloneStatus({ orderStatus: 1, ...order } as never, accepts)?.[0])
    expect(statuses, JSON.stringify(order)).toEqual(expected)
  }
})

test('the order list keeps its search and filter; only a changed order reloads', async ({ app }) => {
  const { orders } = app.office.model
  for (const order of orders.slice(-30)) Object.assign(order, { status: 2, source: 1 })
  const changed = orders.at(-12)!
  const pages = () => app.sent('getOrderInfoListAlone')
  const markChanged = () => app.store('editOrderSheetNo', changed.sheetNo)
  const records = { orderSearchInfo: { statusList: [2] }, refreshList: true }
  await app.open('/pages/order/orderList_alone/orderList', { type: 1 }, records)
  await app.text(RegExp(orders.at(-1)!.sheetNo)).waitFor()
  expect(pages()).toMatchObject([{ orderStatusStr: '2', isAcceptStr: '', pageNum: '1' }])

  await app.button('筛选').click()
  await app.button('其他时间').click()
  await app.button('代客下单').click()
  await markChanged()
  await app.button('确定').click()
  const times = { startTime: expect.stringMatching(/ 00:00:00$/), endTime: expect.stringMatching(/ 23:59:59$/) }
  const filtered = { orderStatusStr: '2', orderTypeStr: '1', ...times }
  await expect.poll(() => pages().slice(1)).toMatchObject([filtered, { keyWord: changed.sheetNo }])

  await app.page.getByPlaceholder('请输入订单编号/商户名称/商品名称').fill('酱油') // not submitted
  await app.screen.locator('.list-end').scrollIntoViewIfNeeded()
  const row = app.screen.locator('article', { hasText: changed.sheetNo })
  await row.scrollIntoViewIfNeeded()
  expect(pages().slice(3)).toMatchObject([{ pageNum: '2', keyWord: '' }])

  changed.status = 4
  await markChanged()
  const scrollTop = await app.screen.evaluate((screen) => screen.scrollTop)
  await app.screen.locator('button:text("筛选")').dispatchEvent('click') // a real click may scroll the list
  await app.text('其他时间').waitFor()
  await app.page.goBack()
  await row.getByText('待发货').waitFor()
  expect(await app.screen.evaluate((screen) => screen.scrollTop)).toBe(scrollTop)
  expect(pages().slice(4)).toEqual([
    { companyId: '200001', sysUserId: '101', keyWord: changed.sheetNo, pageNum: '1', pageSize: '1' },
  ])
})

test('a standalone order is accepted, reviewed and cancelled; the dialog stays open after a refusal', async ({
  app,
}) => {
  const { model } = app.office
  model.config.isOpenAccept = true
  const changed = model.orders.filter(({ status }) => status === 1).at(-1)!
  const { id, sheetNo } = changed
  await app.open('/pages/order/orderList_alone/orderInfo', { sheetNo })
  await app.button('确认接单').waitFor()
  app.office.reply('getCompanyConfiguration', () => {
    throw new ErrorReply(400, '系统繁忙')
  })
  await app.takeCall()
  await app.toast('系统繁忙')
  app.office.reply('getCompanyConfiguration')
  await app.button('确认接单').click()
  app.office.reply('updateOrderMainAloneAccept', () => {
    throw new ErrorReply(400, '请稍后再试')
  })
  await app.button('确定').click()
  await app.toast('请稍后再试')
  app.office.reply('updateOrderMainAloneAccept')
  await app.button('确定').dblclick()
  await app.button('审核').click()
  await app.button('确定').dblclick()
  await app.button('出库').waitFor()
  const order = { companyId: '200001', sysUserId: '101', orderId: String(id) }
  expect(app.sent('updateOrderMainAloneAccept')).toHaveLength(2)
  expect(app.sent('reviewOrderAlone')).toEqual([{ ...order, sourceType: '4' }])

  await app.button('取消订单').click()
  await app.page.getByPlaceholder('请输入原因').fill('客户不要了')
  changed.status = 4 // sent out by a colleague
  await app.button('确定').click()
  await app.toast('订单状态已变更，请刷新后重试')
  await app.tapInDialog('取消')
  await app.text('待发货').waitFor()
  changed.status = 2
  await app.takeCall()
  await app.button('取消订单').click()
  await app.button('确定').click()
  const cancelled = { ...order, sourceType: '4', invalidReason: '客户不要了' }
  await expect.poll(() => app.sent('invalidOrderAlone')).toEqual([cancelled, cancelled])
  expect(await app.stored('editOrderSheetNo')).toBe(sheetNo)
})

test('an order reloads after a lost response; a missing right shows a message', async ({ app }) => {
  const { orders, roles } = app.office.model
  const { id, sheetNo } = orders.filter(({ status }) => status === 1).at(-1)!
  roles[0].rights = roles[0].rights.filter((right) => right !== 'orderUpdate')
  await app.open('/pages/order/orderList/orderInfo', { sheetNo })
  await app.button('修改订单').click()
  await app.toast('您没有修改订单的权限!')
  await app.button('作废').click()
  await app.loseAnswer('invaildOrderDock')
  await app.button('确定').click()
  await app.page.getByText('网络异常，不确定操作是否已经生效。请先核对，再决定是否重新提交。').waitFor()
  await app.button('作废').waitFor({ state: 'hidden' })
  expect(app.sent('invaildOrderDock')).toEqual([
    { companyId: '100001', sysUserId: '101', roleId: '11', id: String(id) },
  ])
})

test('outbound orders can be reviewed, or voided with a reason', async ({ app }) => {
  const { outbounds } = app.office.model
  const [first, second] = outbounds.slice(-2)
  for (const outbound of [first, second]) outbound.status = 1
  const order = ({ id, sheetNo }: typeof first) => ({ companyId: '200001', reviewId: '101', id: String(id), sheetNo })
  await app.open('/pages/order/orderList_alone/wholesaleOrder')
  await app.text(RegExp(first.sheetNo)).click()
  await app.button('审核').click()
  await app.button('确定').dblclick()
  await app.button('发货').waitFor()
  expect(app.sent('reviewOutOrderAlone')).toEqual([order(first)])

  await app.page.goBack()
  await app.screen.locator('article', { hasText: first.sheetNo }).getByText('已审核').waitFor()
  await app.text(RegExp(second.sheetNo)).click()
  await app.button('作废').click()
  await app.page.getByPlaceholder('请输入原因').fill('开错了')
  app.office.reply('getOutOrderDetailInfoAlone', () => {
    throw new ErrorReply(400, '请稍后再试')
  })
  await app.page.locator('.van-dialog').getByText('作废', { exact: true }).click()
  await app.text('加载失败').waitFor()
  expect(await app.text('待审核').isVisible()).toBe(false)
  app.office.reply('getOutOrderDetailInfoAlone')
  await app.button('重试').click()
  await app.text('已作废').waitFor()
  const reason = { status: '3', sourceType: '4', invaildReason: '开错了', outSheetNo: second.sheetNo }
  expect(app.sent('invaildOutOrderAlone')).toEqual([{ ...order(second), ...reason }])
})
