/** The units of goods in the carts and documents of standalone companies; of some goods they are specifications, such as colours. */

export const linesOf = <Line>(goods: {
  isSpecification?: boolean
  goodsPackInfoList?: Line[]
  goodsSpecInfoList?: Line[]
}) => (goods.isSpecification ? goods.goodsSpecInfoList : goods.goodsPackInfoList) ?? []

/** A specification is called by its values. */
export const unitOf = (line: { isSpecification?: boolean; smallNameList?: string[]; goodsUnit: string }) =>
  (line.isSpecification && line.smallNameList?.join('_')) || line.goodsUnit
