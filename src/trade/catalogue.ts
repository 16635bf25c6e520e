/** What the screens that look for goods share. */
import { computed } from 'vue'
import type { Chips } from '@/components/filter'
import { onShow } from '@/shell/screen'
import type { GoodsTag } from '@/store/orderGoods'
import { useMode, userInfo } from '@/store/user'
import { askList, askReply, Refusal, rowsOf } from '@/utils/ask'
import { useLoaded } from '@/utils/lists'
import type { Data } from '@/utils/request'

/** Goods of a connected company. This service wraps its answer in another one. */
export async function findDockGoods<Row>(params: Record<string, unknown>): Promise<Row[]> {
  const reply = await askReply('getNewGoodsInfoList', params)
  if (reply.data.status !== 200) throw new Refusal(reply.data.status ? reply.data : reply)
  return rowsOf<Row>(reply.data.data)
}

const tagsOf = {
  dock: (params: Data) => askList<GoodsTag>('getNewGoodsPromoInfoList', params),
  alone: (params: Data) => askList<GoodsTag>('getGoodsPromoInfoListAlone', params),
}

/** The tags that the company gives its goods, as chips of a filter. */
export function useTagChips() {
  const read = tagsOf[useMode()]
  const { companyId, dock: isDock } = userInfo()
  const tags = useLoaded(() => read({ companyId, isDock }))
  onShow(() => void tags.reload())
  return computed(
    (): Chips<{ goodsPromoIdLis?: GoodsTag[] }> => ({
      title: '商品属性',
      field: 'goodsPromoIdLis',
      options: (tags.data ?? []).map((tag) => [tag.goodsPromoName, tag]),
    }),
  )
}

/** What the button says that opens the classes of goods. */
export const classLabel = ({ name = '商品分类' }) => (name.length > 4 ? `${name.slice(0, 4)}...` : name)
