import type { CartGoods, CartRow, GoodsFlow } from '@/trade/cart'
import type { Data, ServiceReply } from '@/utils/request'

/** Goods in one unit: that is how the service lists a cart for the scan screen. */
export interface Scanned {
  /** The same goods may stand there in several units. */
  rowId: string
  unit?: string
  size?: string
  /** Tells it from other goods with the same code. */
  unitOrSize?: string
}

export interface ScanFlow<Goods extends CartGoods & Scanned, Line> extends GoodsFlow<Goods, Line> {
  /** Puts the goods with a code into the cart. A refusal with status 300 brings those among which the user has to choose. */
  add(barcode: string): Promise<ServiceReply>
  page(params: object): Promise<Data[]>
  /** Makes goods of what the service has listed, or offers to choose. */
  goodsOf(found: Data): Goods
  rows(goods: Goods): CartRow<Line>[]
  /** The quantity of which chosen goods get one more. */
  countOf(line: Line): CartRow<Line>['count']
  /** Who can't have the chosen goods chooses again. */
  choosesAgain?: true
}
