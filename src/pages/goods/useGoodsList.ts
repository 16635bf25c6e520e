import { reactive } from 'vue'
import { useList } from '@/composables/lists'
import { AccessDeniedError } from '@/service/api'
import { signInIfDisabled } from '@/service/disabledSalesman'
import { useRights } from '@/service/rights'
import { onShow } from '@/shell/screen'
import { useMode } from '@/store/user'
import { type GoodsCriteria, goodsApis } from './goods'

/** The list of the goods tab, with the user's rights. */
export function useGoodsList() {
  const api = goodsApis[useMode()]
  const criteria: GoodsCriteria = { scanned: '', secondSelect: undefined, goodsClass: {} }

  const { rights, waitUntilLoaded, reloadOnShow, invalidate } = useRights(async () => {
    const rights = await api.loadRights()
    if (!rights.look) throw new AccessDeniedError()
    return rights
  })
  const list = useList({
    initial: criteria,
    filterKey: 'goodsSearchInfo',
    async loadPage(query) {
      await waitUntilLoaded()
      return api.loadPage(query).catch((error) => signInIfDisabled(error, true))
    },
    pageSize: 10,
    rowKey: 'goodsId',
    changedRowKey: api.changedRowKey,
    loadRow: (goodsId, { filter }) => api.loadRow(goodsId, filter),
  })
  reloadOnShow(list, api.reloadsIfEmpty)
  list.search()
  onShow(() => void api.prepare())

  return reactive({ api, list, rights, invalidate })
}

export type GoodsList = ReturnType<typeof useGoodsList>
