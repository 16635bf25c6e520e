/** Request parameters for purchases and returns to suppliers, in standalone companies. */
import type { SupplierLine } from '@/store/supplierGoods'
import { userInfo } from '@/store/user'
import { toYuan } from '@/utils/money'
import type { Agreement } from './purchase'

/** Parameters of a purchase line. `inPrice` is the regular purchase price, `purchasePrice` the one of this order. */
export const toPurchaseParams = ({ number, goodsPrice, inPrice }: SupplierLine) => ({
  purchaseNum: number,
  purchasePrice: goodsPrice,
  inPrice,
})

/** Parameters besides the goods. The difference between the total and the agreed amount is sent as a discount. */
export function headOf(total: number, { actual, remark }: Agreement) {
  const { companyId, roleId, id } = userInfo()
  const businessDiscount = total === actual ? 0 : toYuan(total - actual)
  return { companyId, roleId, purchaseId: id, operId: id, remark, businessDiscount }
}
