import { computed } from 'vue'
import { pickers, usePicker } from '@/store/pickers'
import type { CartGoods } from './cart'
import type { Chooser } from './chooser'

/** Limits the goods chooser of a standalone company to the goods of one supplier. */
export function useSupplierFilter<Goods extends CartGoods, Line extends object>({ list }: Chooser<Goods, Line>) {
  const pick = usePicker()
  return {
    filtered: computed(() => !!list.criteria.supplier?.id),
    async choose() {
      const { supplierInfo } = await pick(`${pickers.alone}/supplierInfoList`, { supplierInfo: list.criteria.supplier })
      void list.search({ supplier: supplierInfo })
    },
  }
}
