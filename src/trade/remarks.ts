import { showSuccessToast } from 'vant'
import { whileLoading } from '@/composables/actions'
import { request, requestReply } from '@/service/api'
import { askRemark } from '@/shell/dialogs'
import type { Mode } from '@/store/user'

/** Loads and saves the remarks on goods. The service stores them for each customer or supplier and warehouse. */
export type Remarks = ReturnType<typeof remarksOf>

const apis = {
  dock: ['getGoodsRemarkInfoDock', 'addGoodsRemarkInfoDock'],
  alone: ['getGoodsRemarkInfoAlone', 'addGoodsRemarkAlone'],
} as const

/**
 * `type`: 1 sales order, 2 sales return, 3 purchase and stock-in, 4 purchase return. `key`: company, partner (`userId`)
 * and warehouse.
 */
export function remarksOf(mode: Mode, type: 1 | 2 | 3 | 4, key: () => Record<string, unknown>) {
  const [loadApi, saveApi] = apis[mode]
  return {
    read: (goodsId: number) => request<string>(loadApi, { ...key(), goodsId, type }),
    save: (goodsId: number, remark: string) => requestReply(saveApi, { ...key(), goodsId, remark, type }),
  }
}

interface GoodsWithRemark {
  goodsId: number
  goodsRemark?: string
}

export async function saveRemark(remarks: Remarks, goods: GoodsWithRemark, remark: string) {
  const { msg } = await remarks.save(goods.goodsId, remark)
  goods.goodsRemark = remark
  showSuccessToast(msg)
}

/**
 * Opens a dialog for the remark on goods. An emptied input deletes the remark, or with `keepsIfEmpty` leaves it
 * unchanged. `inTurn` is that of the cart.
 */
export async function editRemark(
  remarks: Remarks,
  goods: GoodsWithRemark,
  inTurn: (save: () => Promise<void>) => Promise<unknown>,
  keepsIfEmpty = false,
) {
  const loading = remarks.read(goods.goodsId).catch(() => goods.goodsRemark)
  const saved = (await whileLoading('加载中...', loading)) ?? ''
  const typed = await askRemark(saved)
  if (typed !== undefined) await inTurn(() => saveRemark(remarks, goods, typed || (keepsIfEmpty ? saved : '')))
}
