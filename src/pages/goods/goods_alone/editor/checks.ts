import type { CompanyConfig } from '@/store/store'
import { tellFault } from '@/utils/fault'
import { submitPop } from '@/utils/submitPop'
import type { Goods } from './record'

/** What the user reads, and the field to which it leads. */
type Fault = [text: string, field?: string]

const isDearer = (cost?: number | string, price?: number | string) => Number(cost ?? 0) > Number(price ?? 0)

/** What keeps the user from being asked whether to save. */
function findFault(goods: Goods, { checkInPrice }: CompanyConfig): Fault | undefined {
  const { goodsId, isSpecification, specifications, units, rows } = goods
  if (!goodsId && isSpecification && !specifications.length) return ['请选择多规格', 'specifications']
  if (Number(checkInPrice) === 2) {
    const isAtLoss = isSpecification
      ? rows.some((row) => isDearer(row.inPrice, row.orderPrice))
      : units.some((unit) => unit.inPrice !== undefined && isDearer(unit.orderPrice, unit.inPrice))
    if (isAtLoss) return ['商品进货价高于订货价，请重新输入']
  }
  const limited = isSpecification ? rows : [goods, ...rows]
  if (limited.some(({ limitRule, goodsLimit }) => Number(limitRule) && !Number(goodsLimit))) return ['请输入限购数量']
}

/** What is missing once the user has been asked, whatever the answer was. */
function findGap({ goodsId, isSpecification, units, rows }: Goods): Fault | undefined {
  if (!goodsId && !isSpecification && units[0].inPrice === undefined) return ['请输入订货价!', 'orderPrice']
  const unpriced = rows.map(({ orderPrice }) => !Number(orderPrice)).lastIndexOf(true)
  if (unpriced < 0) return
  return [`第${unpriced + 1}个规格没有设置${goodsId ? '规格值' : '订货价'}`, `orderPrice${unpriced}`]
}

/** Whether the goods are to be saved. The user is told what keeps them from it. */
export async function mayBeSaved(goods: Goods, config: CompanyConfig, content: string) {
  const fault = findFault(goods, config)
  const isConfirmed = !fault && (await submitPop({ content }))
  const problem = fault ?? findGap(goods)
  if (problem) tellFault(...problem)
  return isConfirmed && !problem
}
