import type { Ref } from 'vue'
import { read } from '@/store/storage'
import { useEditedStockIn } from './editedStockIn'
import { newStockIn } from './newStockIn'

export const isEdited = () => read('warehouseAction') === 2

/** What is entered on these screens. An order under edit has a type of its own. */
export const useStockIn = (type: Ref<number>) => (isEdited() ? useEditedStockIn() : newStockIn(type))
