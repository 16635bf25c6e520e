/** What a standalone company makes of a supplier's cart: a purchase, a return or a stock-in order. */
import { read } from '@/store/storage'
import type { EditedPurchase, SupplierGoods, SupplierLine } from '@/store/supplierGoods'
import { userInfo } from '@/store/user'
import { askReply, NoAnswer } from '@/utils/ask'
import { toCents } from '@/utils/money'
import type { Totals } from './cart'
import { linesOf, unitOf } from './units'

/** What names a cart. */
export const supplierKey = () => ({
  companyId: userInfo().companyId,
  sysUserId: userInfo().id,
  supplierId: read('selectSupplier')?.id,
  warehouseId: read('selectBranchSupplier')?.id,
})

export const names = () => [read('selectSupplier')?.supplierName, read('selectBranchSupplier')?.warehouseName]

/** What is to be ordered. */
export interface Bill {
  kinds: number
  pieces: number | string
  pictures: (string | undefined)[]
  /** In cents. */
  total: number
}

export const billOf = (list: SupplierGoods[], { typeCount, totalNum, totalAmount }: Totals): Bill => ({
  kinds: typeCount ?? 0, // an empty cart may have no sums
  pieces: totalNum ?? 0,
  pictures: list.map(({ goodsImageUrl }) => goodsImageUrl),
  total: toCents(totalAmount),
})

/** One entry for each unit that has a quantity, with what `figuresOf` makes of its line. */
export const entriesOf = <Figures extends object>(
  list: SupplierGoods[],
  figuresOf: (line: SupplierLine, goods: SupplierGoods) => Figures,
) =>
  list.flatMap((goods) =>
    linesOf(goods)
      .filter(({ number }) => Number(number) > 0)
      .map((line) => ({
        ...figuresOf(line, goods),
        goodsId: line.goodsId,
        packId: line.packId,
        goodsUnit: unitOf(line),
        unitFactor: line.unitFactor,
        remark: goods.goodsRemark,
        isSpecification: goods.isSpecification,
      })),
  )

/** What the screen after the settlement shows of a new order. */
export interface PlacedOrder {
  sheetNo: string
  actualPurchaseAmount: number | string
  selectSupplierInfoName?: string
  branchName?: string
  /** The number of lines. */
  goodsListLength?: number
}

/** Makes a new document. */
export async function create(
  api: 'createPurchaseOrderAlone' | 'createRefundPurchaseOrderAlone' | 'createInWarehouseOrderAlone',
  params: object,
): Promise<PlacedOrder> {
  const { supplierId, warehouseId } = supplierKey()
  const { data: reply } = await askReply(api, { ...params, supplierId, warehouseId }, { errAlert: false })
  return {
    sheetNo: reply.sheetNo,
    actualPurchaseAmount: reply.totalAmount,
    selectSupplierInfoName: reply.supplierName,
    branchName: reply.warehouseName,
  }
}

/** Whether the answer to the last edit was lost: it may have arrived. */
let isUnsure = false

/**
 * Saves an order under edit. After a lost answer its lines first take the ids that they may have by now in the order that
 * the service keeps: without them it would add them again.
 */
export async function saveEdit(
  editList: SupplierGoods[],
  readKept: () => Promise<Pick<EditedPurchase, 'editList'>>,
  save: () => Promise<unknown>,
) {
  if (isUnsure) {
    const kept = (await readKept()).editList.flatMap(linesOf)
    for (const line of editList.flatMap(linesOf)) {
      line.id ??= kept.find(({ goodsId, packId }) => goodsId === line.goodsId && packId === line.packId)?.id
    }
  }
  const answer = save()
  isUnsure = await answer.then(
    () => false,
    (error) => error instanceof NoAnswer,
  )
  await answer
}
