import { type Ref, ref, watch } from 'vue'
import { onShow } from '@/shell/screen'
import { type Records, read, type StorageKey, write } from './storage'

/** A stored record that several screens edit. It is read when the screen is shown; every change is saved at once. */
export function useStoredRecord<K extends StorageKey>(key: K, emptyRecord: Records[K]) {
  const record = ref(read(key) ?? emptyRecord) as Ref<Records[K]>
  onShow(() => {
    record.value = read(key) ?? emptyRecord
  })
  watch(record, (changed) => write(key, changed), { deep: true, flush: 'sync' })
  return record
}
