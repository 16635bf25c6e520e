import { onMounted } from 'vue'
import { onBack, useScreen } from '@/shell/screen'
import { back } from '@/shell/stack'
import { submitPop } from './submitPop'

/** Asks before the user goes back while `asks` says so. Gives a function that goes back without a question. */
export function useLeave(asks: () => boolean, content = '信息未保存，确定返回吗？') {
  let isDecided = false
  function leave() {
    isDecided = true
    back()
    isDecided = false
  }
  onBack(() => {
    if (isDecided || !asks()) return false
    submitPop({ content }).then((leaves) => leaves && leave())
    return true
  })
  return leave
}

/**
 * Asks before a way back drops what the user changed in a form.
 * The function that it gives tells that nothing is unsaved: after loading and after saving. Its `fill` lets the app itself
 * put something in, which is no change by the user.
 */
export function useUnsaved(form: () => unknown) {
  let known: string
  const isChanged = () => JSON.stringify(form()) !== known
  const settle = () => {
    known = JSON.stringify(form())
  }
  function fill(change: () => void) {
    const wasChanged = isChanged()
    change()
    if (!wasChanged) settle()
  }
  onMounted(settle) // what the screen puts in while it is set up is no change either
  useLeave(isChanged)
  useScreen().form = form
  return Object.assign(settle, { fill })
}
