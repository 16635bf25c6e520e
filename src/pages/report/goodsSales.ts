/** Shared by the goods reports. */

export const sorts = { 销售数量降序: 1, 销售数量升序: 2, 销售金额降序: 3, 销售金额升序: 4 }
export const levels = { 一级分类: 1, 二级分类: 2, 三级分类: 3 }

/** Sales of goods, a category or a brand. */
export interface Sold {
  goodsRealNum?: number
  goodsRealSubAmt?: number | string
  goodsRealAmt?: number | string
}

/** The field of the sales amount in both modes. */
export const amountFields = { dock: 'goodsRealSubAmt', alone: 'goodsRealAmt' } as const
