/** What the screens of stock alerts share. */
import { scanCode } from '@/platform/scan'
import { open } from '@/shell/stack'
import type { AlertGoods } from '@/store/stockAlerts'
import { userInfo } from '@/store/user'
import { ask, askReply, Refusal, whileLoading } from '@/utils/ask'

export const folder = '/pages/order/inventoryAlert_alone'

export const user = () => {
  const { companyId, id: sysUserId } = userInfo()
  return { companyId, sysUserId }
}

/** Opens the screen on which the limits of some goods are set. */
export const setLimits = (goods: AlertGoods, isEdit?: 1) =>
  open(`${folder}/alertValue`, { goodsInfo: JSON.stringify(goods), isEdit })

export const save = (warehouseId: number | undefined, goodsList: AlertGoods[]) =>
  askReply('addOrUpdateInventoryAlertMobileInfo', {
    ...user(),
    warehouseId,
    goodsList: goodsList.map(({ goodsId, specId, minInventoryAlert, maxInventoryAlert }) => ({
      goodsId,
      specId,
      minInventoryAlert: minInventoryAlert ?? '',
      maxInventoryAlert: maxInventoryAlert ?? '',
    })),
  })

/** Gives what leads on from a code that the user scans: to the goods that have it, or, when several do, to a search for it. */
export async function scan(warehouseId: number | undefined, search: (keyWord: string) => void) {
  const code = await scanCode()
  if (!code) return
  const keyWord = code.text
  try {
    const { companyId } = user()
    const found = ask<AlertGoods>('scanInventoryAlertMobileGoodsList', { companyId, warehouseId, keyWord })
    const goods = await whileLoading('加载中...', found)
    return () => setLimits(goods)
  } catch (error) {
    if (!(error instanceof Refusal && error.status === 300)) throw error
    return () => search(keyWord)
  }
}
