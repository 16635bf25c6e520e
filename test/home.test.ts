import { ErrorReply } from '../backoffice/reply.ts'
import type { UserInfo } from '../src/store/storage.ts'
import { type App, expect, lostResponse, test, touchEvents } from './app.ts'

const openHome = (app: App, dock: boolean, user: Partial<UserInfo> = {}) =>
  app.open(
    '/pages/home/home',
    {},
    { zqSysUserInfo: { ...app.office.model.users.find((row) => row.dock === dock), ...user } },
  )

/** The texts of the tiles under a title: the count, if any, and the name. */
async function tiles(app: App, title: string) {
  const block = app.screen
    .locator('section')
    .filter({ has: app.page.getByRole('heading', { name: title, exact: true }) })
  return (await block.locator('.tiles > *').allInnerTexts()).map((text) => text.replace(/\s+/g, ' '))
}
const expectAddress = (app: App, address: string) => expect.poll(() => app.page.url().split('#')[1]).toBe(address)

test('the connected home tab shows the figures of the day, the to-dos and the functions of the role', async ({
  app,
}) => {
  app.office.reply('getHomePageTotalDataInfoDock', () => ({
    todayTotalAmount: 10000.01,
    todayPayAmount: 10000,
    refundAmount: 0,
  }))
  app.office.reply('getToDoListDataInfoDock', () => ({
    notTranNum: 100,
    notReviewdRefundOrderNum: 99,
    notActivatedUserNum: 3,
    shortageNum: 5,
    notDeliverOrderNum: 1,
    notPaidOrderNum: 8,
    isStartDeliver: false,
  }))
  app.office.reply('getPhonePowerInfoByUserDock', () => ({
    orderLook: true,
    refundOrderLook: true,
    customerLook: true,
    valetRefund: true,
  }))
  await openHome(app, true)

  await expect
    .poll(() => app.screen.locator('.lead').innerText())
    .toMatch(
      /^今日交易额\(万元\)\s+1.00\s+今日下单\(人\)\s+加载中...\s+今日收款\(元\)\s+10000.00\s+今日退货\(元\)\s+0.00$/,
    )
  await expect
    .poll(() => tiles(app, '待办事项'))
    .toEqual(['99+ 待转单订单', '99 待审核退单', '3 待激活客户', '缺货退款', '1 待发货订单', '8 待付款订单'])
  expect((await tiles(app, '常用功能')).slice(0, 2)).toEqual(['销售退货', '订单查询'])

  await app.button(/待发货订单/).click()
  await app.toast('暂未开启发货流程!')
  expect(await app.stored('refreshList')).toBe(null)
  await app.button(/待激活客户/).click()
  await expectAddress(app, '/pages/customer/customerInfo/customerListOrder?type=1')
  expect(await app.stored('customerSearchInfo')).toEqual({ customerStyle: [3] })
  await expect.poll(() => app.sent('getAllReceptionUserInfoDock').at(-1)).toMatchObject({ statusStr: '3' })
})

test('if the rights fail to load, the connected home tab offers a retry', async ({ app }) => {
  app.office.reply('getPhonePowerInfoByUserDock', () => {
    throw new ErrorReply(300, '权限查询失败')
  })
  app.office.model.config.pullPositioningInterval = '0'
  await openHome(app, true)
  await app.text('订单查询').waitFor() // needs no right
  await app.button('重试').waitFor()
  app.office.reply('getPhonePowerInfoByUserDock')
  await app.button('重试').click()
  await app.text('销售开单').waitFor()
  expect(app.sent('checkWaybillInfoAloneDelivery')).toEqual([]) // the company has no position reports
})

test('the restricted role sees five functions and no to-dos', async ({ app }) => {
  await openHome(app, true, { companyId: '100009', roleId: 1872 })
  await expect.poll(() => tiles(app, '常用功能')).toEqual(['销售开单', '销售退货', '订单查询', '退货单', '拜访日志'])
  expect(await app.text('待办事项').count()).toBe(0)
})

test('tiles of the standalone home tab open filtered lists; picking continues an open order', async ({ app }) => {
  const { office } = app
  office.reply('getToDoListDataInfoAlone', () => ({ pendingNum: 99, collectionNum: 0 }))
  office.reply('getPowerInfoByUserAlone', () => ({}))
  await openHome(app, false)
  await expect.poll(() => tiles(app, '待办事项')).toContain('0 待收款订单')
  expect(await app.button('待审核订单').innerText()).toBe('')

  await app.button(/待收款订单/).click()
  await expectAddress(app, '/pages/order/orderList_alone/orderList?type=1')
  expect(await app.stored('orderSearchInfo')).toEqual({ isPaidStr: [1, 2] })
  await app.page.goBack()

  await app.button('采购开单').click()
  await app.toast('无操作权限，请联系管理员')
  await app.button('入库开单').click()
  await expectAddress(app, '/pages/order/warehouseOrder/addWarehouseOrder')
  expect(await app.stored('warehouseAction')).toBe(1)
  await app.text('入库类型').waitFor()
  await app.page.goBack()
  await app.button('确定').click()

  office.reply('getAllSortingInfoList', () => {
    throw new ErrorReply(300, '', { id: 12, sheetNo: 'FJ0042' })
  })
  await app.button(/分拣管理/).click()
  await expectAddress(app, '/pages/pickeProcess/taskSorteList?sheetNo=FJ0042&sortId=12')
  await app.page.goBack()
  office.reply('getAllSortingInfoList', () => {
    throw new ErrorReply(100, '')
  })
  await app.button(/分拣管理/).click()
  await expectAddress(app, '/pages/home/sortManagement')
})

test('functions on the home tab can be moved, removed and added, also after a failed attempt', async ({ app }) => {
  const manager = app.office.model.users.find(({ dock }) => !dock)!
  app.office.model.grids[manager.id] = [1, 2, 3, 7]
  await openHome(app, false)
  await app.button('更多').click()
  await app.button('编辑').click()
  const expectFunctions = (...names: string[]) => expect.poll(() => tiles(app, '我的应用')).toEqual([...names, ''])
  await expectFunctions('销售开单', '销售退货', '订单查询', '往来账款')

  await app.button('移除销售退货').click({ trial: true }) // waits until the new screen accepts touches
  const { clock } = app.page
  await clock.install()
  await clock.pauseAt(Date.now() + 1000)
  const touch = await touchEvents(app.page)
  async function drag(from: string, to: string, pressTime: number) {
    await app.screen.evaluate((screen) => screen.scrollTo(0, 0)) // a swipe scrolls it
    const [start, end] = await Promise.all(
      [from, to].map(async (name) => {
        const { x, y } = (await app.screen.locator('.movable > *', { hasText: name }).boundingBox())!
        return { x: x + 40, y: y + 40 }
      }),
    )
    await touch('touchStart', start)
    await clock.runFor(pressTime)
    await touch('touchMove', { x: start.x, y: start.y + 20 })
    await touch('touchMove', end)
    await touch('touchEnd')
  }
  await drag('销售退货', '订单查询', 400) // moved too early: only a swipe
  await drag('销售开单', '往来账款', 500)
  await clock.resume()
  await expectFunctions('往来账款', '销售退货', '订单查询', '销售开单')
  await app.takeCall()

  await app.button('移除销售退货').click()
  await app.button('客户邀请').click()
  await app.loseAnswer('editUserHomeFunctionInfoAlone', false)
  await app.submit('完成')
  await app.answer(lostResponse)
  await expectFunctions('往来账款', '订单查询', '销售开单', '客户邀请')
  await app.submit('完成')
  await expectAddress(app, '/pages/home/home')
  await expect.poll(() => tiles(app, '常用功能')).toEqual(['往来账款', '订单查询', '销售开单', '客户邀请'])
})

test('the picking menu shows only the functions that the role may use', async ({ app }) => {
  app.office.reply('getNotSortOrderNumAlone', () => 7)
  await app.open('/pages/home/sortManagement', {}, { zqSysUserInfo: { companyId: '200001', id: 111, roleId: 13 } })
  await expect.poll(() => tiles(app, '分拣流程')).toEqual(['7 拣货任务', '拣货记录', '库位商品'])
})

test('the storage map of a picking order switches floors; an invalid id shows no map', async ({ app }) => {
  await app.open('/pages/home/storageLocationMap', { sortId: 44 })
  const page = app.screen.frameLocator('iframe').getByRole('heading')
  await expect.poll(() => page.innerText()).toContain('#/index4?sortId=44')
  await app.button('二楼').click()
  await expect.poll(() => page.innerText()).toContain('#/index5?sortId=44')
  await app.open('/pages/home/storageLocationMap', { sortId: '1&x=1' })
  await expect.poll(() => app.screen.locator('iframe').count()).toBe(0)
})
