import { onScopeDispose, reactive, ref } from 'vue'
import { isAccessDenied, NoResponseError, showError } from '@/service/api'
import { onInvalidate } from '@/shell/screen'

export type LoadState = 'loading' | 'failed' | 'denied' | 'done'

/** Loads can overtake each other: only the latest one counts, and none after the component is gone. */
export function createLoads() {
  let latest = 0
  let requestedAt = 0
  let isOutdated = false
  onScopeDispose(() => latest++, true)
  return {
    /** Returns a function that returns false as soon as this load is outdated. */
    start() {
      const thisLoad = ++latest
      requestedAt = performance.now()
      return () => thisLoad === latest
    },
    cancel: () => void latest++,
    /** The data counts as older than any other until a load gets a response. */
    expire() {
      isOutdated = true
    },
    /** Call when a load has succeeded or failed. */
    finish(error?: unknown) {
      isOutdated = error instanceof NoResponseError
    },
    isOlderThan: (time: number) => requestedAt > 0 && (isOutdated || requestedAt < time),
  }
}

export interface AsyncData<T = unknown> {
  data?: T
  state: LoadState
  /** `data` belongs to earlier criteria; the new response is pending or has failed. */
  isStale: boolean
  reload(): unknown
}

interface AsyncOptions {
  /** The user edits the data on this screen. */
  isEdited?: true
  /** Null means that there is no data, for example no sales in a period. Otherwise it counts as a failure. */
  mayBeEmpty?: true
}

/** Loads one record, or all rows of a short list, with a state for <ListState>. */
export function useAsyncData<T>(load: () => Promise<T>, { isEdited, mayBeEmpty }: AsyncOptions = {}) {
  const data = ref<T>()
  const state = ref<LoadState>('loading')
  const isStale = ref(false)
  const loads = createLoads()
  async function reload() {
    const isLatest = loads.start()
    state.value = 'loading'
    try {
      const response = await load()
      if (!isLatest()) return
      const isMissing = response == null && !mayBeEmpty
      state.value = isMissing ? 'failed' : 'done'
      if (isMissing) return
      data.value = response ?? undefined
      isStale.value = false
    } catch (error) {
      if (!isLatest()) return
      showError(error)
      state.value = isAccessDenied(error) ? 'denied' : 'failed'
    }
  }
  /** Loads data for other criteria. The old data stays, marked as stale, until the response arrives. */
  function search() {
    isStale.value = true
    return reload()
  }
  /** Shows a change that the service has accepted. A pending response may not contain it yet. */
  function update(changes: Partial<T>) {
    Object.assign(data.value as object, changes)
    if (state.value === 'loading') reload()
  }
  onInvalidate((since) => !isEdited && data.value !== undefined && loads.isOlderThan(since) && reload())
  return reactive({ data, state, isStale, reload, search, update })
}
