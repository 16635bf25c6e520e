import { expect, test, vi } from 'vitest'
import { answers } from '../backoffice/answers.ts'
import { createModel } from '../backoffice/model.ts'
import { Refuse } from '../backoffice/reply.ts'

test('the sample data are the same at every start', () => {
  vi.useFakeTimers({ now: new Date(2025, 4, 20, 15) })
  const model = createModel()
  expect(createModel()).toEqual(model)
  vi.useRealTimers()
})

test('no id names two records, so that a screen which mixes ids up gets nothing', () => {
  // Who works for both companies has one id, and what leaves the warehouse that of its line in the order.
  const { users, outbounds, ...model } = createModel()
  const idsIn = (value: unknown): unknown[] =>
    Array.isArray(value) ? value.flatMap((row) => [row.id ?? [], ...Object.values(row).flatMap(idsIn)].flat()) : []
  const ids = Object.values(model).flatMap(idsIn)
  expect(ids.filter((id, place) => ids.indexOf(id) !== place)).toEqual([])
})

test('whatever a screen reads has an answer', async () => {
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
  /** Whose number a screen asks with. */
  const refund = model.refunds.find(isNew)!
  const documents: [name: RegExp, sheetNo: string][] = [
    [/RefundPurchase/, model.purchaseReturns[0].sheetNo],
    [/Purchase/, model.purchases[0].sheetNo],
    [/RefundOrder/, refund.refundOrderNo],
    [/Wholesale|OutOrder/, model.outbounds[0].sheetNo],
    [/Sort|GoodsNum/, model.sortOrders.at(-1)!.sheetNo],
  ]
  const broken: string[] = []
  for (const [name, answer] of Object.entries(answers)) {
    if (!name.startsWith('get')) continue
    try {
      const [, sheetNo = params.sheetNo] = documents.find(([names]) => names.test(name)) ?? []
      const id = String(name === 'getEditRefundOrderAlone' ? refund.id : params.id)
      const asked = { ...params, id, sheetNo, refundOrderNo: refund.refundOrderNo }
      expect(await answer(asked, model, () => undefined)).toBeDefined()
    } catch (error) {
      if (!(error instanceof Refuse)) broken.push(`${name}: ${(error as Error).message}`)
    }
  }
  expect(broken).toEqual([])
})
