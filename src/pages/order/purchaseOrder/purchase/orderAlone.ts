/** How a standalone company orders goods or sends them back. */
import { read } from '@/store/storage'
import type { SupplierGoods, SupplierLine } from '@/store/supplierGoods'
import { userInfo } from '@/store/user'
import type { Totals } from '@/trade/cart'
import { linesOf, unitOf } from '@/trade/units'
import { askReply } from '@/utils/ask'
import { toCents, toYuan } from '@/utils/money'
import type { Agreement, Bill, PlacedPurchase } from './purchase'

/** What names a cart. */
export const key = () => ({
  companyId: userInfo().companyId,
  sysUserId: userInfo().id,
  supplierId: read('selectSupplier')?.id,
  warehouseId: read('selectBranchSupplier')?.id,
})

export const names = () => [read('selectSupplier')?.supplierName, read('selectBranchSupplier')?.warehouseName]

export const billOf = (list: SupplierGoods[], { typeCount, totalNum, totalAmount }: Totals): Omit<Bill, 'order'> => ({
  kinds: typeCount,
  pieces: totalNum,
  pictures: list.map(({ goodsImageUrl }) => goodsImageUrl),
  total: toCents(totalAmount),
})

/** One entry for each unit that has a quantity, with what `figuresOf` makes of its line. */
export const entriesOf = <Figures extends object>(list: SupplierGoods[], figuresOf: (line: SupplierLine) => Figures) =>
  list.flatMap((goods) =>
    linesOf(goods)
      .filter(({ number }) => Number(number) > 0)
      .map((line) => ({
        ...figuresOf(line),
        goodsId: line.goodsId,
        packId: line.packId,
        goodsUnit: unitOf(line),
        unitFactor: line.unitFactor,
        remark: goods.goodsRemark,
        isSpecification: goods.isSpecification,
      })),
  )

/** The figures of what is bought. `inPrice` is the price that the goods have, whatever was agreed on this time. */
export const bought = ({ number, goodsPrice, inPrice }: SupplierLine) => ({
  purchaseNum: number,
  purchasePrice: goodsPrice,
  inPrice,
})

/** What stands in every order besides its goods. What the actual amount leaves out of the total is a discount. */
export function orderOf(total: number, { actual, remark }: Agreement) {
  const { companyId, roleId, id } = userInfo()
  const businessDiscount = total === actual ? 0 : toYuan(total - actual)
  return { companyId, roleId, purchaseId: id, operId: id, remark, businessDiscount }
}

/** Makes a new document. */
export async function create(
  api: 'createPurchaseOrderAlone' | 'createRefundPurchaseOrderAlone',
  params: object,
): Promise<PlacedPurchase> {
  const { supplierId, warehouseId } = key()
  const { data: reply } = await askReply(api, { ...params, supplierId, warehouseId }, { errAlert: false })
  return {
    sheetNo: reply.sheetNo,
    actualPurchaseAmount: reply.totalAmount,
    selectSupplierInfoName: reply.supplierName,
    branchName: reply.warehouseName,
  }
}
