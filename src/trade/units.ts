/** The units of goods in the carts and documents of standalone companies; of some goods they are specifications, such as colours. */
import { phrase } from '@/utils/util'

export const linesOf = <Line>(goods: {
  isSpecification?: boolean
  goodsPackInfoList?: Line[]
  goodsSpecInfoList?: Line[]
}) => (goods.isSpecification ? goods.goodsSpecInfoList : goods.goodsPackInfoList) ?? []

/** A specification is called by its values, which no other unit has. */
export const unitOf = ({ smallNameList, goodsUnit }: { smallNameList?: string[]; goodsUnit: string }) =>
  smallNameList?.join('_') || goodsUnit

/** How much a unit holds, as the user reads it. */
export const packOf = ({ unitFactor, goodsUnit }: { unitFactor: number; goodsUnit: string }, minUnit: string) =>
  phrase`${unitFactor}${minUnit}${!goodsUnit || goodsUnit === minUnit ? '' : `/${goodsUnit}`}`

interface Found<Line> {
  goodsImageUrl?: string
  goodsImgUrl?: string
  goodsPackInfoList?: Line[]
  goodsSpecificationInfoList?: Line[]
}

/** Offered or scanned goods in the form that they have in a cart, where both kinds of line have a `packId`. */
export const inCart = <Line extends { packId: number; specificationId?: number }, Goods extends Found<Line>, CartLine>(
  { goodsImgUrl, goodsSpecificationInfoList, ...goods }: Goods & Found<Line>,
  lineOf: (line: Line, packId: number) => CartLine,
) => ({
  ...goods,
  goodsImageUrl: goods.goodsImageUrl ?? goodsImgUrl,
  goodsPackInfoList: goods.goodsPackInfoList?.map((line) => lineOf(line, line.packId)),
  goodsSpecInfoList: goodsSpecificationInfoList?.map((line) => lineOf(line, line.specificationId!)),
})
