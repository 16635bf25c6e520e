import { showSuccessToast } from 'vant'
import { whileLoading } from '@/composables/actions'
import { request, requestReply } from '@/service/api'
import { askRemark } from '@/shell/dialogs'
import type { Mode } from '@/store/user'

/** Returns access to the remark on goods. The service stores it for each customer or supplier and warehouse. */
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
  return (goodsId: number) => {
    const params = { ...key(), goodsId, type } // read now: the user may choose another customer before the remark is saved
    return {
      read: () => request<string>(loadApi, params),
      save: (remark: string) => requestReply(saveApi, { ...params, remark }),
    }
  }
}

interface GoodsWithRemark {
  goodsId: number
  goodsName: string
  goodsRemark?: string
}

/** `inTurn` is that of the cart. */
type InTurn = (save: () => Promise<void>, goodsName: string) => Promise<boolean>

export function saveRemark(remarks: Remarks, goods: GoodsWithRemark, inTurn: InTurn, remark: string) {
  const { save } = remarks(goods.goodsId)
  return inTurn(async () => {
    const { msg } = await save(remark)
    goods.goodsRemark = remark
    showSuccessToast(msg)
  }, goods.goodsName)
}

/** Opens a dialog for the remark on goods. An emptied input deletes the remark, or with `keepsIfEmpty` leaves it unchanged. */
export async function editRemark(remarks: Remarks, goods: GoodsWithRemark, inTurn: InTurn, keepsIfEmpty = false) {
  const loading = remarks(goods.goodsId)
    .read()
    .catch(() => goods.goodsRemark)
  const saved = (await whileLoading('加载中...', loading)) ?? ''
  const typed = await askRemark(saved)
  if (typed !== undefined) await saveRemark(remarks, goods, inTurn, typed || (keepsIfEmpty ? saved : ''))
}
