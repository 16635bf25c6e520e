import { expect, test, vi } from 'vitest'
import { answers } from '../backoffice/answers.ts'
import { dueOf } from '../backoffice/model/orders.ts'
import { createModel } from '../backoffice/model.ts'
import { ErrorReply, type Params } from '../backoffice/reply.ts'
import type { ApiName } from '../src/service/endpoints.ts'

test('the sample data is the same at every start', () => {
  vi.useFakeTimers({ now: new Date(2025, 4, 20, 15) })
  const model = createModel()
  expect(createModel()).toEqual(model)
  vi.useRealTimers()
})

test('sample ids are unique across all kinds of record, and so are the names of customers', () => {
  // Exceptions: a user of both companies has one id, and outbound lines have the ids of their order lines.
  const { users, outbounds, ...model } = createModel()
  const idsIn = (value: unknown): unknown[] =>
    Array.isArray(value) ? value.flatMap((row) => [row.id ?? [], ...Object.values(row).flatMap(idsIn)].flat()) : []
  const ids = Object.values(model).flatMap(idsIn)
  expect(ids.filter((id, index) => ids.indexOf(id) !== index)).toEqual([])
  expect(new Set(model.customers.map(({ businessName }) => businessName)).size).toBe(model.customers.length)
})

test('every API that loads data has a sample reply', async () => {
  const model = createModel()
  const isNew = ({ status }: { status: number }) => status === 1
  const order = model.orders.find(isNew)!
  const params = {
    companyId: '200001',
    account: 'alone',
    password: '123456',
    sysUserId: '1',
    roleId: '1',
    userId: String(model.customers[0].id),
    addrId: String(model.customers[0].addresses[0].id),
    id: String(model.visits[0].id),
    goodsId: String(model.goods[0].id),
    packId: String(model.goods[0].packs[0].id),
    sheetNo: order.sheetNo,
    orderNo: order.sheetNo,
    orderSheetNo: order.sheetNo,
    type: '1',
    pageNum: '1',
    pageSize: '20',
  }
  const refund = model.refunds.find(isNew)!
  /** The document that an API expects. Default: a sales order. */
  const documents: [name: RegExp, sheetNo: string][] = [
    [/RefundPurchase/, model.purchaseReturns[0].sheetNo],
    [/Purchase/, model.purchases[0].sheetNo],
    [/RefundOrder/, refund.refundOrderNo],
    [/Wholesale|OutOrder/, model.outbounds[0].sheetNo],
    [/Sort|GoodsNum/, model.pickingOrders.at(-1)!.sheetNo],
  ]
  const failures: string[] = []
  for (const [name, answer] of Object.entries(answers)) {
    if (!name.startsWith('get')) continue
    try {
      const [, sheetNo = params.sheetNo] = documents.find(([names]) => names.test(name)) ?? []
      const id = String(name === 'getEditRefundOrderAlone' ? refund.id : params.id)
      const query = { ...params, id, sheetNo, refundOrderNo: refund.refundOrderNo }
      expect(await answer(query, model, () => undefined)).toBeDefined()
    } catch (error) {
      if (!(error instanceof ErrorReply)) failures.push(`${name}: ${(error as Error).message}`)
    }
  }
  expect(failures).toEqual([])
})

test('stock and debts follow the first order of a new customer from picking to a return', () => {
  const model = createModel()
  function call(name: ApiName, params: Params) {
    try {
      return answers[name]!({ companyId: '200001', interceptSysUserId: '101', ...params }, model, () => undefined)
    } catch (error) {
      if (!(error instanceof ErrorReply) || error.status !== 200) throw error // some replies with status 200 are thrown
    }
  }
  call('addReceptionUserInfo', { businessName: '新客户', account: 'new', levelId: '6', regionId: '541', routeId: '' })
  const [{ id: customerId }] = model.customers
  const userId = String(customerId)
  const goods = model.goods.find(({ isRefund, activity }) => isRefund && !activity)!
  const [{ id: packId, stock }] = goods.packs
  stock[201] = 100
  const unit = { goodsId: goods.id, packId }
  const cartLine = { ...unit, goodsNum: 5, goodsPrice: 2, activityPrice: 2, goodsType: '1' }
  call('updateValetOrderBucketInfoAlone', { userId, ...cartLine, changeType: '2', isDonate: 'false' })
  const discounts = { orderPromotionAmount: 0, goodsPromotionAmount: 0, businessDiscountAmount: 0 }
  call('valetOrderNewAlone', { userId, goodsInfoList: [{ ...unit, orderNum: 5, unitPrice: 2 }], ...discounts })
  const order = model.orders.at(-1)!
  call('reviewOrderAlone', { sheetNo: order.sheetNo })
  const { sheetNo, lines } = model.pickingOrders.at(-1)!

  call('getSortOrderStatusInfo', { sheetNo })
  call('updateSortingGoodsInfo', { sortId: lines[0].id, sortType: '2', pickNum: 4, sysId: 101 })
  call('getSubmitSortingInfo', { sheetNo, isPicker: 'true', sysId: 101 })
  call('getReviewSortingGoodsInfoAlone', { sheetNo, reviewId: 101 })
  call('setSortingGoodsToContainerAlone', { sheetNo, sortChildId: lines[0].id, reviewNum: 4 })
  call('submitReviewSortingAlone', { sheetNo })
  expect(model.outbounds.at(-1)).toMatchObject({ orderId: order.id, lines: [{ packId, num: 4 }] })
  expect([order.status, stock[201], dueOf(order)]).toEqual([4, 96, 10])

  call('confirmRefund', { sheetNo: order.sheetNo })
  expect(dueOf(order)).toBe(8)
  call('createReceiptOrderNew', { sheetNo: order.sheetNo, receiptAmount: 7, payWay: 5 })
  const refundGoodsList = [{ ...unit, refundNum: 1, refundPrice: 2 }]
  call('addRefundOrderAlone', { userId, warehouseId: 201, refundGoodsList })
  call('reviewRefundOrderAlone', { refundOrderId: model.refunds.at(-1)!.id })
  expect([stock[201], dueOf(order), model.customers[0].balance]).toEqual([97, 0, 1])
  expect(call('getOrderInfoListDock', { userId })).toMatchObject({ list: [{ isPaid: 1 }] })
  expect(call('getOrderInfoListAlone', { userId })).toMatchObject({ list: [{ payStatus: 3 }] })
})
