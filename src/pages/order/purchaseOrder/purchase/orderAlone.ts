/** What stands in the purchases of a standalone company, and in what it sends back. */
import type { SupplierLine } from '@/store/supplierGoods'
import { userInfo } from '@/store/user'
import { toYuan } from '@/utils/money'
import type { Agreement } from './purchase'

/** The figures of what is bought. `inPrice` is the price that the goods have, whatever was agreed on this time. */
export const bought = ({ number, goodsPrice, inPrice }: SupplierLine) => ({
  purchaseNum: number,
  purchasePrice: goodsPrice,
  inPrice,
})

/** What stands in every order besides its goods. What the actual amount leaves out of the total is a discount. */
export function headOf(total: number, { actual, remark }: Agreement) {
  const { companyId, roleId, id } = userInfo()
  const businessDiscount = total === actual ? 0 : toYuan(total - actual)
  return { companyId, roleId, purchaseId: id, operId: id, remark, businessDiscount }
}
