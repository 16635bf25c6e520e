import { nextTick } from 'vue'
import { askToConfirm } from '@/shell/dialogs'
import type { CompanyConfig } from '@/store/store'
import { showFieldError } from '@/utils/fieldErrors'
import type { Goods } from './record'
import { expandedRows, type Variant } from './specifications'

/** The message, the field that gets the focus, and the row to expand if the field is hidden in it. */
type FormError = [text: string, field?: string, row?: Variant]

const exceeds = (cost?: number | string, price?: number | string) => Number(cost ?? 0) > Number(price ?? 0)

/** Errors that are shown instead of the confirmation dialog. */
function validate(goods: Goods, { checkInPrice }: CompanyConfig): FormError | undefined {
  const { goodsId, isSpecification, specifications, units, rows } = goods
  if (units.some(({ goodsUnit }) => !goodsUnit)) return ['请选择商品单位', '商品单位']
  if (!goodsId && isSpecification && !specifications.length) return ['请选择多规格', 'specifications']
  if (Number(checkInPrice) === 2) {
    const message = '商品进货价高于订货价，请重新输入'
    const row = isSpecification && rows.find((row) => exceeds(row.inPrice, row.orderPrice))
    if (row) return [message, `inPrice${rows.indexOf(row)}`, row]
    const pricedUnits = units.filter(({ orderPrice }) => orderPrice !== undefined)
    if (!isSpecification && pricedUnits.some((unit) => exceeds(unit.inPrice, unit.orderPrice))) return [message]
  }
  const lacksLimit = ({ limitRule, goodsLimit }: Pick<Goods, 'limitRule' | 'goodsLimit'>) =>
    Number(limitRule) && !Number(goodsLimit)
  if (!isSpecification && lacksLimit(goods)) return ['请输入限购数量', 'goodsLimit']
  const row = rows.find(lacksLimit)
  if (row) return ['请输入限购数量', `goodsLimit${rows.indexOf(row)}`, row]
}

/** Missing prices, which are shown after the confirmation dialog, even if the user cancels it. */
function findMissingPrice({ goodsId, isSpecification, units, rows }: Goods): FormError | undefined {
  if (!goodsId && !isSpecification && units[0].orderPrice === undefined) return ['请输入订货价!', 'orderPrice']
  const unpriced = rows.map(({ orderPrice }) => !Number(orderPrice)).lastIndexOf(true)
  if (unpriced < 0) return
  return [`第${unpriced + 1}个规格没有设置${goodsId ? '规格值' : '订货价'}`, `orderPrice${unpriced}`]
}

/** Validates the goods and asks the user for confirmation. Returns whether the goods are to be saved. */
export async function confirmSave(goods: Goods, config: CompanyConfig, content: string) {
  const error = validate(goods, config)
  const isConfirmed = !error && (await askToConfirm({ content }))
  const firstError = error ?? findMissingPrice(goods)
  if (firstError) {
    const [text, field, row] = firstError
    if (row) expandedRows.add(row)
    await nextTick()
    showFieldError(text, field)
  }
  return isConfirmed && !firstError
}
