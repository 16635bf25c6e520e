/** Shared by the screens on which goods are searched. */
import { computed } from 'vue'
import type { Chips } from '@/components/filter'
import { useAsyncData } from '@/composables/asyncData'
import { hasStatus, requestList, requestReply, rowsOf, ServiceError } from '@/service/api'
import type { Data } from '@/service/http'
import { onShow } from '@/shell/screen'
import type { GoodsTag } from '@/store/orderGoods'
import { useMode, userInfo } from '@/store/user'

/**
 * Searches the goods of a connected company. This API wraps its reply in another one, and only the inner status 400 means
 * that the salesman's account is disabled.
 */
export async function findDockGoods<Row>(params: Record<string, unknown>): Promise<Row[]> {
  const reply = await requestReply('getNewGoodsInfoList', params).catch((error) => {
    throw hasStatus(error, 400) ? new ServiceError({ status: 300, msg: error.message, data: null }) : error
  })
  if (reply.data.status !== 200) throw new ServiceError(reply.data.status ? reply.data : reply)
  return rowsOf<Row>(reply.data.data)
}

const loadTags = {
  dock: (params: Data) => requestList<GoodsTag>('getNewGoodsPromoInfoList', params),
  alone: (params: Data) => requestList<GoodsTag>('getGoodsPromoInfoListAlone', params),
}

/** The company's own tags for goods, as filter chips. */
export function useTagChips() {
  const load = loadTags[useMode()]
  const { companyId, dock: isDock } = userInfo()
  const tags = useAsyncData(() => load({ companyId, isDock }))
  onShow(() => void tags.reload())
  return computed(
    (): Chips<{ goodsPromoIdLis?: GoodsTag[] }> => ({
      title: '商品属性',
      field: 'goodsPromoIdLis',
      options: (tags.data ?? []).map((tag) => [tag.goodsPromoName, tag]),
    }),
  )
}

/** Label of the button that opens the goods classes. */
export const classLabel = ({ name = '商品分类' }) => (name.length > 4 ? `${name.slice(0, 4)}...` : name)
