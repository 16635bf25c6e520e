import { computed } from 'vue'
import { onShow } from '@/shell/screen'
import { read, remove, take } from '@/store/storage'
import type { CartGoods } from '@/trade/cart/cart'
import type { Chooser } from '@/trade/cart/chooser'

/** Connects a goods chooser with its filter screen, and updates the quantities from the cart whenever it is shown. */
export function useGoodsFilter<Goods extends CartGoods, Line extends object>(chooser: Chooser<Goods, Line>) {
  const { list, lines, refresh } = chooser
  // Every visit starts without a filter, unless the phone has reloaded the app while the user was setting one.
  if (!read('refreshList1')) remove('chooseGoodsSearchInfo')
  list.search()
  onShow(() => {
    if (take('refreshList1')) list.search({ filter: read('chooseGoodsSearchInfo') })
    else refresh()
    lines.loadRights()
  })
  const filter = computed(() => list.criteria.filter ?? {})
  return { filter, filtered: computed(() => Object.keys(filter.value).length > 0) }
}
