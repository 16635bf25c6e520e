/** Units of goods in standalone companies. Some goods have variants instead, such as colours. */
import { phrase } from '@/utils/text'

export const linesOf = <Line>(goods: {
  isSpecification?: boolean
  goodsPackInfoList?: Line[]
  goodsSpecInfoList?: Line[]
}) => (goods.isSpecification ? goods.goodsSpecInfoList : goods.goodsPackInfoList) ?? []

/** The name of a unit. A variant is named by its values, such as colour and size. */
export const unitOf = ({ smallNameList, goodsUnit }: { smallNameList?: string[]; goodsUnit: string }) =>
  smallNameList?.join('_') || goodsUnit

/** How many of the smallest unit a unit contains, as text. */
export const packOf = ({ unitFactor, goodsUnit }: { unitFactor: number; goodsUnit: string }, minUnit: string) =>
  phrase`${unitFactor}${minUnit}${!goodsUnit || goodsUnit === minUnit ? '' : `/${goodsUnit}`}`

interface ServiceGoods<Line> {
  goodsImageUrl?: string
  goodsImgUrl?: string
  goodsPackInfoList?: Line[]
  goodsSpecificationInfoList?: Line[]
}

/** Converts searched or scanned goods to cart goods, in which variants have a `packId`, too. */
export const toCartGoods = <
  Line extends { packId: number; specificationId?: number },
  Goods extends ServiceGoods<Line>,
  CartLine,
>(
  { goodsImgUrl, goodsSpecificationInfoList, ...goods }: Goods & ServiceGoods<Line>,
  lineOf: (line: Line, packId: number) => CartLine,
) => ({
  ...goods,
  goodsImageUrl: goods.goodsImageUrl ?? goodsImgUrl,
  goodsPackInfoList: goods.goodsPackInfoList?.map((line) => lineOf(line, line.packId)),
  goodsSpecInfoList: goodsSpecificationInfoList?.map((line) => lineOf(line, line.specificationId!)),
})
