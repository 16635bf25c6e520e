import { nextTick } from 'vue'
import type { CompanyConfig } from '@/store/store'
import { tellFault } from '@/utils/fault'
import { submitPop } from '@/utils/submitPop'
import type { Goods } from './record'
import { type SpecificationRow, unfolded } from './specifications'

/** What the user reads, and the field to which it leads, which may be folded away. */
type Fault = [text: string, field?: string, row?: SpecificationRow]

const isDearer = (cost?: number | string, price?: number | string) => Number(cost ?? 0) > Number(price ?? 0)

/** What keeps the user from being asked whether to save. */
function findFault(goods: Goods, { checkInPrice }: CompanyConfig): Fault | undefined {
  const { goodsId, isSpecification, specifications, units, rows } = goods
  if (!goodsId && isSpecification && !specifications.length) return ['请选择多规格', 'specifications']
  if (Number(checkInPrice) === 2) {
    const loss = '商品进货价高于订货价，请重新输入'
    const row = isSpecification && rows.find((one) => isDearer(one.inPrice, one.orderPrice))
    if (row) return [loss, `inPrice${rows.indexOf(row)}`, row]
    const hasPrice = units.filter(({ orderPrice }) => orderPrice !== undefined)
    if (!isSpecification && hasPrice.some((unit) => isDearer(unit.inPrice, unit.orderPrice))) return [loss]
  }
  const isOpen = ({ limitRule, goodsLimit }: Pick<Goods, 'limitRule' | 'goodsLimit'>) =>
    Number(limitRule) && !Number(goodsLimit)
  if (!isSpecification && isOpen(goods)) return ['请输入限购数量', 'goodsLimit']
  const row = rows.find(isOpen)
  if (row) return ['请输入限购数量', `goodsLimit${rows.indexOf(row)}`, row]
}

/** What is missing once the user has been asked, whatever the answer was. */
function findGap({ goodsId, isSpecification, units, rows }: Goods): Fault | undefined {
  if (!goodsId && !isSpecification && units[0].orderPrice === undefined) return ['请输入订货价!', 'orderPrice']
  const unpriced = rows.map(({ orderPrice }) => !Number(orderPrice)).lastIndexOf(true)
  if (unpriced < 0) return
  return [`第${unpriced + 1}个规格没有设置${goodsId ? '规格值' : '订货价'}`, `orderPrice${unpriced}`]
}

/** Whether the goods are to be saved. The user is told what keeps them from it. */
export async function mayBeSaved(goods: Goods, config: CompanyConfig, content: string) {
  const fault = findFault(goods, config)
  const isConfirmed = !fault && (await submitPop({ content }))
  const problem = fault ?? findGap(goods)
  if (problem) {
    const [text, field, row] = problem
    if (row) unfolded.add(row)
    await nextTick()
    tellFault(text, field)
  }
  return isConfirmed && !problem
}
