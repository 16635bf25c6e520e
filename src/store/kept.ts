import { type Ref, ref, watch } from 'vue'
import { onShow } from '@/shell/screen'
import { type Records, read, type StorageKey, write } from './storage'

/** A record that several screens change in turn. Each reads it when it is shown; every change goes into storage at once. */
export function useKept<K extends StorageKey>(key: K, none: Records[K]) {
  const record = ref(read(key) ?? none) as Ref<Records[K]>
  onShow(() => {
    record.value = read(key) ?? none
  })
  watch(record, (changed) => write(key, changed), { deep: true, flush: 'sync' })
  return record
}
