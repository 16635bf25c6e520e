/** The three statistics of the same sales: by customer, by document and by goods. */

import type { Data } from '@/service/http'
import { yuan } from '@/utils/money'
import { phrase } from '@/utils/text'
import type { Sales, Statistic } from './sales'

export interface Card {
  /** Number of the document, in the statistic by document. */
  number?: string
  time?: string
  customer?: string
  goods?: { goodsName: string; barcode?: string; picture?: string }
  total: string
  /** The goods of a customer or document, or the customers of some goods. */
  lines: { name: string; barcode?: string; num: string; more?: string }[]
}

interface Kind {
  title: string
  /** Code of the statistic in the service. */
  type: 1 | 2 | 3
  placeholder: string
  card(row: Data, fields: Sales['fields']): Card
}

const goodsLines = ({ goodsInfoList = [] }: Data, { num, barcode }: Sales['fields']) =>
  goodsInfoList.map((goods: Data) => ({
    name: goods.goodsName,
    barcode: goods[barcode],
    num: phrase`${goods[num]}${goods.goodsUnit}`,
    more: goods.auxiliaryQuantity,
  }))

export const statistics: Record<Statistic, Kind> = {
  customerSorte: {
    title: '客户分拣',
    type: 1,
    placeholder: '输入商户名称/客户名称',
    card: (row, fields) => ({
      customer: row.businessName,
      total: yuan(row.totalAmount),
      lines: goodsLines(row, fields),
    }),
  },
  orderSorte: {
    title: '单据分拣',
    type: 2,
    placeholder: '请输入单据编号/商户名称/商品名称',
    card: (row, fields) => ({
      number: row.sheetNo,
      time: row.gmtCreate,
      customer: phrase`商户名称：${row.businessName}`,
      total: yuan(row.payAmount),
      lines: goodsLines(row, fields),
    }),
  },
  intelligenceSorte: {
    title: '智能分拣',
    type: 3,
    placeholder: '请输入商品名称/货号/条形码',
    card: ({ userGoodsInfoList = [], ...row }, { num, barcode }) => ({
      goods: { goodsName: row.goodsName, barcode: row[barcode], picture: row.goodsImgUrl },
      total: phrase`${row.totalNum}${row.goodsUnit}`,
      lines: userGoodsInfoList.map((customer: Data) => ({
        name: customer.businessName,
        num: phrase`${customer[num]}${row.goodsUnit}`,
        more: customer.auxiliaryQuantity,
      })),
    }),
  },
}
