/** Scanning for a connected company: what is given for nothing stands in a row of its own. */
import { userInfo } from '@/store/user'
import { moveBuyNum } from '@/trade/quantity'
import { askList, askReply } from '@/utils/ask'
import type { ScanFlow, Scanned } from './scan'
import { checkLine, type DockGoods, type DockLine, dockCart, noStock } from './valetDock'

export const dockScan: ScanFlow<DockGoods & Scanned, DockLine> = {
  ...dockCart,
  totals: undefined,
  add: (barcode) => askReply('scanAddNewScanPageValetOrderBucket', { ...dockCart.key(), barcode }),
  async page(params) {
    const { id: sysUserId } = userInfo()
    const request = { ...dockCart.key(), sysUserId, ...params }
    const list = await askList('getNewScanPageValetOrderBucketList', request, { errAlert: false })
    return list.map((found) => ({ ...found, id: found.packId })) // so the unit is called where there is a choice
  },
  /** Rule and stock are those of the line, in its own unit. */
  goodsOf({ id: packId, lessFlag, lessLimit, ...found }) {
    const { isDonate, goodsNum } = found
    const line = { ...found, packId, lessFlag, lessLimit, packNum: 1 }
    return {
      ...found,
      rowId: [found.goodsId, packId, isDonate].join(),
      unit: found.unitNo,
      size: found.itemSize,
      unitOrSize: found.unitNo,
      goodsStock: found.realGoodsStock,
      newBucketGoodsPackResDTOList: [
        isDonate ? { ...line, goodsNum: 0, donateNum: goodsNum } : { ...line, donateNum: 0 },
      ],
    }
  },
  rows: (goods) => dockCart.rows!(goods),
  countOf: () => 'goodsNum',

  fit(change) {
    if (change.move === 'typed') moveBuyNum.typed(change.line, undefined, change.field as 'goodsNum')
    else dockCart.fit(change)
  },
  check: (change) => checkLine(change, noStock, noStock),
  write(change) {
    const request = dockCart.write!(change)
    if (!request) return
    const [api, params] = request
    return [api, { ...params, goodsPrice: change.line.goodsPrice, isDonate: params.isDonate || undefined }]
  },
}
