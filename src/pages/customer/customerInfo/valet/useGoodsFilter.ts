import { computed, ref } from 'vue'
import { onShow } from '@/shell/screen'
import type { GoodsFilter } from '@/store/orderGoods'
import { read, remove, take } from '@/store/storage'
import type { CartGoods } from '@/trade/cart'
import type { Chooser } from '@/trade/chooser'

/** Keeps a list of goods to what its filter lets through, and to what the cart holds. */
export function useGoodsFilter<Goods extends CartGoods, Line extends object>(chooser: Chooser<Goods, Line>) {
  const { list, lines, refresh } = chooser
  const filter = ref<GoodsFilter>({})
  remove('chooseGoodsSearchInfo', 'refreshList1')
  void list.reload()
  onShow(() => {
    filter.value = read('chooseGoodsSearchInfo') ?? {}
    void (take('refreshList1') ? list.reload() : refresh())
    void lines.askRights()
  })
  return { filter, filtered: computed(() => Object.keys(filter.value).length > 0) }
}
