import { computed } from 'vue'
import { pickers, usePicker } from '@/store/pickers'
import type { CartGoods } from './cart'
import type { Chooser } from './chooser'

/** Keeps the goods of standalone companies to those of one supplier, whosever cart they go into. */
export function useSupplierFilter<Goods extends CartGoods, Line extends object>({ list }: Chooser<Goods, Line>) {
  const pick = usePicker()
  return {
    filtered: computed(() => !!list.wanted.supplier?.id),
    async choose() {
      const { supplierInfo } = await pick(`${pickers.alone}/supplierInfoList`, { supplierInfo: list.wanted.supplier })
      void list.find({ supplier: supplierInfo })
    },
  }
}
