import { onMounted } from 'vue'
import { onBack } from '@/shell/screen'
import { back } from '@/shell/stack'
import { submitPop } from './submitPop'

/**
 * Asks before a way back drops what the user changed in a form.
 * The function that it gives tells that nothing is unsaved: after loading and after saving.
 */
export function useUnsaved(form: () => unknown) {
  let known: string
  const settle = () => {
    known = JSON.stringify(form())
  }
  onMounted(settle) // by now the fields have cleaned what they were given
  onBack(() => {
    if (JSON.stringify(form()) === known) return false
    submitPop({ content: '信息未保存，确定返回吗？' }).then((leaves) => {
      if (!leaves) return
      settle()
      back()
    })
    return true
  })
  return settle
}

/** Gives a function that keeps the user on the screen until some work is done: he is to know what has become of it. */
export function useStay() {
  let underWay = 0
  onBack(() => underWay > 0)
  return async <T>(work: Promise<T>) => {
    underWay++
    return work.finally(() => underWay--)
  }
}
