/** The scan screen of a valet order in a connected company. Gifts have their own rows. */

import { requestList, requestReply } from '@/service/api'
import { userInfo } from '@/store/user'
import { fitQuantity } from '@/trade/cart/quantity'
import type { ScanFlow, Scanned } from './scan'
import { checkDockLine, type DockGoods, type DockLine, dockValetCart, noStock } from './valetDock'

export const dockScan: ScanFlow<DockGoods & Scanned, DockLine> = {
  ...dockValetCart,
  totals: undefined,
  commodityUnit: 1,
  scan: (params) => requestReply('scanAddNewScanPageValetOrderBucket', params),
  async page(params) {
    const { id: sysUserId } = userInfo()
    const list = await requestList('getNewScanPageValetOrderBucketList', { ...params, sysUserId }, { errAlert: false })
    return list.map((row) => ({ ...row, id: row.packId })) // the list of matches calls it `id`
  },
  /** Order rule and stock apply to this line, in its own unit. */
  goodsOf({ id: packId, lessFlag, lessLimit, ...row }) {
    const { isDonate, goodsNum } = row
    const line = { ...row, packId, lessFlag, lessLimit, packNum: 1 }
    return {
      ...row,
      rowId: [row.goodsId, packId, isDonate].join(),
      unit: row.unitNo,
      size: row.itemSize,
      unitOrSize: row.unitNo,
      goodsStock: row.realGoodsStock,
      newBucketGoodsPackResDTOList: [
        isDonate ? { ...line, goodsNum: 0, donateNum: goodsNum } : { ...line, donateNum: 0 },
      ],
    }
  },
  rows: (goods) => dockValetCart.rows!(goods),
  countOf: () => 'goodsNum',

  fit(change) {
    if (change.move === 'typed') fitQuantity.typed(change.line, undefined, change.field as 'goodsNum')
    else dockValetCart.fit(change)
  },
  check: (change) => checkDockLine(change, noStock, noStock),
  write(change) {
    const request = dockValetCart.write!(change)
    if (!request) return
    const [api, params] = request
    return [api, { ...params, goodsPrice: change.line.goodsPrice, isDonate: params.isDonate || undefined }]
  },
}
