import type { Data, ServiceReply } from '@/service/http'
import type { CartGoods, CartRow, GoodsFlow } from '@/trade/cart/cart'
import type { Params } from '@/trade/cart/lineFlow'

/** A row of the scan screen: goods in one unit. */
export interface Scanned {
  /** Contains the unit, because the same goods can have several rows. */
  rowId: string
  unit?: string
  size?: string
  /** Shown when several goods have the same barcode. */
  unitOrSize?: string
}

export interface ScanFlow<Goods extends CartGoods & Scanned, Line> extends GoodsFlow<Goods, Line> {
  /** Adds the goods with this barcode to the cart. If several match, the service replies with status 300 and a list of them. */
  scan(params: Params): Promise<ServiceReply>
  page(params: Params): Promise<Data[]>
  /** Converts a row of the cart, or of the list of matches. */
  goodsOf(row: Data): Goods
  rows(goods: Goods): CartRow<Line>[]
  /** The quantity field that is increased when the user selects the goods from the list of matches. */
  countOf(line: Line): CartRow<Line>['count']
  /** If the selected goods can't be added, the list of matches stays open. */
  keepsSheetOnError?: true
}
