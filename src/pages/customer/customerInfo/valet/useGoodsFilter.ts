import { computed } from 'vue'
import { onShow } from '@/shell/screen'
import { read, remove, take } from '@/store/storage'
import type { CartGoods } from '@/trade/cart'
import type { Chooser } from '@/trade/chooser'

/** Keeps a list of goods to what its filter lets through, and to what the cart holds. */
export function useGoodsFilter<Goods extends CartGoods, Line extends object>(chooser: Chooser<Goods, Line>) {
  const { list, lines, refresh } = chooser
  remove('chooseGoodsSearchInfo', 'refreshList1')
  void list.find()
  onShow(() => {
    void (take('refreshList1') ? list.find({ filter: read('chooseGoodsSearchInfo') }) : refresh())
    void lines.askRights()
  })
  const filter = computed(() => list.wanted.filter ?? {})
  return { filter, filtered: computed(() => Object.keys(filter.value).length > 0) }
}
