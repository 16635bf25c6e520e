import { showSuccessToast } from 'vant'
import type { Mode } from '@/store/user'
import { ask, askReply, whileLoading } from '@/utils/ask'
import { askRemark } from '@/utils/submitPop'

/** A flow's way to the remarks that the service keeps on goods, for each customer or supplier and warehouse. */
export type Remarks = ReturnType<typeof remarksOf>

const apis = {
  dock: ['getGoodsRemarkInfoDock', 'addGoodsRemarkInfoDock'],
  alone: ['getGoodsRemarkInfoAlone', 'addGoodsRemarkAlone'],
} as const

/** `type`: 1 sales order, 2 sales return, 3 purchase and stock-in, 4 purchase return. `key`: company, partner (`userId`) and warehouse. */
export function remarksOf(mode: Mode, type: 1 | 2 | 3 | 4, key: () => Record<string, unknown>) {
  const [reading, saving] = apis[mode]
  return {
    read: (goodsId: number) => ask<string>(reading, { ...key(), goodsId, type }),
    save: (goodsId: number, remark: string) => askReply(saving, { ...key(), goodsId, remark, type }),
  }
}

interface Remarked {
  goodsId: number
  goodsRemark?: string
}

export async function saveRemark(remarks: Remarks, goods: Remarked, remark: string) {
  const { msg } = await remarks.save(goods.goodsId, remark)
  goods.goodsRemark = remark
  showSuccessToast(msg)
}

/** Asks for the remark on goods. An emptied box clears it, or with `keeps` leaves it as it was. `inTurn` is that of the cart. */
export async function annotate(
  remarks: Remarks,
  goods: Remarked,
  inTurn: (save: () => Promise<void>) => Promise<unknown>,
  keeps = false,
) {
  const known = remarks.read(goods.goodsId).catch(() => goods.goodsRemark)
  const old = (await whileLoading('加载中...', known)) ?? ''
  const typed = await askRemark(old)
  if (typed !== undefined) await inTurn(() => saveRemark(remarks, goods, typed || (keeps ? old : '')))
}
