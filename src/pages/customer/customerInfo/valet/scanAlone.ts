/** Scanning for a standalone company. */
import { userInfo } from '@/store/user'
import { Stop } from '@/trade/cart'
import { type AloneGoods, type AloneLine, growthOf } from '@/trade/linesAlone'
import { ask, askReply } from '@/utils/ask'
import type { ScanFlow, Scanned } from './scan'
import { aloneCart, checkLine } from './valetAlone'

interface ScannedGoods extends AloneGoods, Scanned {
  /** How much of the unit there is. */
  residueStock: number
}

export const aloneScan: ScanFlow<ScannedGoods, AloneLine> = {
  ...aloneCart,
  totals: undefined,
  add(barcode) {
    const { id: sysUserId } = userInfo()
    return askReply('scanAddValetOrderBucketAlone', { ...aloneCart.key(), sysUserId, barcode, showType: 2 })
  },
  async page(params) {
    const request = { ...aloneCart.key(), ...params }
    const found = await ask('getScanPageValetOrderBucketInfoAlone', request, { errAlert: false })
    return found.zqMobileAdminValetBucketGoodsAloneResDTOList
  },
  /** The order rule is that of the line, in its own unit. */
  goodsOf({ lessFlag, lessLimit, ...found }) {
    const lines = [{ ...found, lessFlag, lessLimit }]
    return {
      ...found,
      rowId: [found.goodsId, found.isSpecification ? found.specificationId : found.packId].join(),
      unit: found.goodsUnit,
      size: found.goodsSize,
      unitOrSize: found.goodsUnitOrSize,
      goodsPackInfoList: lines,
      goodsSpecificationInfoList: lines,
    }
  },
  rows: (goods) => aloneCart.rows!(goods),
  choosesAgain: true,
  countOf: ({ donateNum, activityNum }) =>
    Number(donateNum) ? 'donateNum' : Number(activityNum) ? 'activityNum' : 'normalNum',

  check: (change) =>
    checkLine(change, () => {
      const { supportNegative, residueStock } = change.goods
      if (supportNegative || growthOf(change) <= 0 || Number(change.line.goodsNum) <= residueStock) return
      throw new Stop('暂无库存，无法添加')
    }),
  write(change) {
    const [api, params] = aloneCart.write!(change)!
    return [api, { ...params, showType: 2 }]
  },
  answer({ goods }, changed) {
    if (changed?.[0]) Object.assign(goods, aloneScan.goodsOf(changed[0]))
  },
}
