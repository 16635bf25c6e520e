import { onMounted } from 'vue'
import { askToConfirm } from '@/shell/dialogs'
import { onBack } from '@/shell/screen'
import { back } from '@/shell/stack'

/** Asks before the user goes back, if `needsConfirm` returns true. Returns a function that skips the question. */
export function useConfirmLeave(needsConfirm: () => boolean, content = '信息未保存，确定返回吗？') {
  let isConfirmed = false
  function leave() {
    isConfirmed = true
    back()
    isConfirmed = false
  }
  onBack(() => {
    if (isConfirmed || !needsConfirm()) return false
    askToConfirm({ content, destroys: true }).then((isAccepted) => isAccepted && leave())
    return true
  })
  return leave
}

/**
 * Asks before the user leaves a form with unsaved changes. Returns `markSaved`: call it after loading and after saving.
 * Its `fill` runs changes that the app makes itself. They don't count as unsaved.
 */
export function useUnsaved(form: () => unknown) {
  let savedJson: string
  const isChanged = () => JSON.stringify(form()) !== savedJson
  const markSaved = () => {
    savedJson = JSON.stringify(form())
  }
  function fill(change: () => void) {
    const wasChanged = isChanged()
    change()
    if (!wasChanged) markSaved()
  }
  onMounted(markSaved) // values set in setup don't count as changes either
  useConfirmLeave(isChanged)
  return Object.assign(markSaved, { fill })
}
