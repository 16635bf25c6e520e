import type { Ref } from 'vue'
import { read } from '@/store/storage'
import { useEditedStockIn } from './editedStockIn'
import { newStockIn } from './newStockIn'

export const isEdited = () => read('warehouseAction') === 2

/** `type` is that of a new order. An edited one has its own. */
export const useStockIn = (type: Ref<number>) => (isEdited() ? useEditedStockIn() : newStockIn(type))
