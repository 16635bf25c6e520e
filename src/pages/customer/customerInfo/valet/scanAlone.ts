/** The scan screen of a valet order in a standalone company. */

import { requestReply } from '@/service/api'
import { userInfo } from '@/store/user'
import { requestCart } from '@/trade/cart/cart'
import { RefusedChange } from '@/trade/cart/lineFlow'
import { type AloneGoods, type AloneLine, quantityDifference } from '@/trade/cart/linesAlone'
import type { ScanFlow, Scanned } from './scan'
import { aloneValetCart, checkAloneLine } from './valetAlone'

interface ScannedGoods extends AloneGoods, Scanned {
  /** Stock in this unit. */
  residueStock: number
}

export const aloneScan: ScanFlow<ScannedGoods, AloneLine> = {
  ...aloneValetCart,
  totals: undefined,
  commodityUnit: 1,
  scan(params) {
    const { id: sysUserId } = userInfo()
    return requestReply('scanAddValetOrderBucketAlone', { ...params, sysUserId, showType: 2 })
  },
  async page(params) {
    const response = await requestCart('getScanPageValetOrderBucketInfoAlone', params)
    return response.zqMobileAdminValetBucketGoodsAloneResDTOList ?? []
  },
  /** The order rule applies to this line, in its own unit, so it moves from the goods to the line. */
  goodsOf({ lessFlag, lessLimit, ...row }) {
    const lines = [{ ...row, lessFlag, lessLimit }]
    return {
      ...row,
      rowId: [row.goodsId, row.isSpecification ? row.specificationId : row.packId].join(),
      unit: row.goodsUnit,
      size: row.goodsSize,
      unitOrSize: row.goodsUnitOrSize,
      goodsPackInfoList: lines,
      goodsSpecificationInfoList: lines,
    }
  },
  rows: (goods) => aloneValetCart.rows!(goods).map((row) => ({ ...row, unit: goods.unit ?? '' })),
  keepsSheetOnError: true,
  countOf: ({ donateNum, activityNum }) =>
    Number(donateNum) ? 'donateNum' : Number(activityNum) ? 'activityNum' : 'normalNum',

  check: (change) =>
    checkAloneLine(change, () => {
      const { supportNegative, residueStock } = change.goods
      if (supportNegative || quantityDifference(change) <= 0 || Number(change.line.goodsNum) <= residueStock) return
      throw new RefusedChange('暂无库存，无法添加')
    }),
  write(change) {
    const [api, params] = aloneValetCart.write!(change)!
    return [api, { ...params, showType: 2 }]
  },
  answer({ goods }, data) {
    if (!Array.isArray(data)) return
    const changed = data.map(aloneScan.goodsOf).find(({ rowId }) => rowId === goods.rowId)
    Object.assign(goods, changed)
  },
}
