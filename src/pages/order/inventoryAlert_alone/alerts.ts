/** Shared functions of the stock alert screens. */

import { whileLoading } from '@/composables/actions'
import { scanCode } from '@/platform/scan'
import { hasStatus, request, requestReply } from '@/service/api'
import { open } from '@/shell/stack'
import type { AlertGoods } from '@/store/stockAlerts'
import { userParams } from '@/store/user'

export const folder = '/pages/order/inventoryAlert_alone'

export const editLimits = (goods: AlertGoods, isEdit?: 1) =>
  open(`${folder}/alertValue`, { goodsInfo: JSON.stringify(goods), isEdit })

export const save = (warehouseId: number | undefined, goodsList: AlertGoods[]) =>
  requestReply('addOrUpdateInventoryAlertMobileInfo', {
    ...userParams(),
    warehouseId,
    goodsList: goodsList.map(({ goodsId, specId, minInventoryAlert, maxInventoryAlert }) => ({
      goodsId,
      specId,
      minInventoryAlert: minInventoryAlert ?? '',
      maxInventoryAlert: maxInventoryAlert ?? '',
    })),
  })

/** Scans a barcode. Returns the function that opens its goods, or searches for the code if there isn't exactly one product. */
export async function scan(warehouseId: number | undefined, search: (keyWord: string) => void) {
  const code = await scanCode()
  if (!code) return
  const keyWord = code.text
  try {
    const { companyId } = userParams()
    const response = request<AlertGoods | null>('scanInventoryAlertMobileGoodsList', {
      companyId,
      warehouseId,
      keyWord,
    })
    const goods = await whileLoading('加载中...', response)
    if (goods) return () => editLimits(goods)
  } catch (error) {
    if (!hasStatus(error, 300)) throw error
  }
  return () => search(keyWord)
}
