import { expect, test, vi } from 'vitest'
import { answers } from '../backoffice/answers.ts'
import { createModel } from '../backoffice/model.ts'
import { ErrorReply } from '../backoffice/reply.ts'

test('the sample data is the same at every start', () => {
  vi.useFakeTimers({ now: new Date(2025, 4, 20, 15) })
  const model = createModel()
  expect(createModel()).toEqual(model)
  vi.useRealTimers()
})

test('sample ids are unique across all kinds of record', () => {
  // Exceptions: a user of both companies has one id, and outbound lines have the ids of their order lines.
  const { users, outbounds, ...model } = createModel()
  const idsIn = (value: unknown): unknown[] =>
    Array.isArray(value) ? value.flatMap((row) => [row.id ?? [], ...Object.values(row).flatMap(idsIn)].flat()) : []
  const ids = Object.values(model).flatMap(idsIn)
  expect(ids.filter((id, index) => ids.indexOf(id) !== index)).toEqual([])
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
    [/Sort|GoodsNum/, model.sortOrders.at(-1)!.sheetNo],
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
