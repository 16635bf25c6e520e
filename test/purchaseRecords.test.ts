import { ErrorReply } from '../backoffice/reply.ts'
import { expect, test } from './app.ts'

const folder = '/pages/order/orderList_alone'

test('purchases can be reviewed and edited; a review updates only its row of the list', async ({ app }) => {
  const { purchases } = app.office.model
  const [first, second] = purchases.slice(-2)
  for (const purchase of [first, second]) {
    purchase.status = 1
    for (const line of purchase.lines) line.inNum = 0
  }
  const order = ({ id }: typeof first) => ({ companyId: '200001', sysUserId: '101', purchaseOrderId: String(id) })
  await app.open(`${folder}/purchaseOrder`)
  const refuseRights = app.holdReplies('getPowerInfoByUserAlone', () => {
    throw new ErrorReply(400, '权限查询失败')
  })
  await app.text(RegExp(first.sheetNo)).click()
  await app.button('编辑').waitFor() // needs no right
  refuseRights()
  await app.button('重试').waitFor()
  app.office.reply('getPowerInfoByUserAlone')
  await app.button('重试').click()
  await app.button('审核').click()
  await app.page.locator('.van-dialog').getByText('审核', { exact: true }).dblclick()
  await app.button('验收入库').waitFor()
  expect(app.sent('reviewPurchaseOrderAlone')).toEqual([order(first)])
  await app.page.goBack()
  await app.screen.locator('article', { hasText: first.sheetNo }).getByText('待入库').waitFor()
  expect(app.sent('getPurchaseOrderListAlone').at(-1)).toMatchObject({
    keyWord: first.sheetNo,
    transNo: 'A',
    pageSize: '1',
  })

  await app.text(RegExp(second.sheetNo)).click()
  await app.button('编辑').click()
  await expect.poll(() => app.page.url()).toContain('/purchaseOrder_alone/supplierBuck')
  expect(await app.stored('operType')).toBe(2)
  expect(await app.stored('purchaseOrderDetailInfo')).toMatchObject({ id: second.id, supplierId: second.supplierId })
})

test('returns to suppliers can be filtered by status, voided, and printed without a network', async ({ app }) => {
  const { purchaseReturns } = app.office.model
  const order = purchaseReturns.at(-1)!
  order.status = 1
  await app.open(`${folder}/refundPurchaseOrder`)
  await app.button('筛选').click()
  await app.button('未审核').waitFor()
  await app.page.reload() // by the phone, while the app was in the background
  await app.button('未审核').click()
  await app.button('确定').click()
  await expect.poll(() => app.sent('getRefundPurchaseOrderListAlone').at(-1)).toMatchObject({ orderStatusStr: '1' })
  await app.text(RegExp(order.sheetNo)).click()
  await app.button('作废').click()
  await app.page.locator('.van-dialog').getByText('作废', { exact: true }).click()
  await app.text('已作废').waitFor()
  expect(app.sent('invalidRefundPurchaseOrderAlone')).toEqual([
    { companyId: '200001', sysUserId: '101', refundPurchaseOrderId: String(order.id), invalidReason: '' },
  ])

  await app.page.route(/getRefundPurchaseOrderDetailInfoAlone$/, (route) => route.abort())
  await app.takeCall()
  await app.text('加载失败').waitFor()
  await app.button('打印').click()
  await app.page.waitForURL(/blueToothPrint/)
})
