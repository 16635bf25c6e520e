import { Dialog, Field, type FieldProps } from 'vant'
import { createApp, h, type Ref, ref, type VNode, watch } from 'vue'
import { cover } from '@/shell/cover'
import { questions } from '@/shell/popups'
import { top } from '@/shell/stack'
import { createTurns } from '@/shell/turns'
import { speciahCharacters } from './util'

interface Question {
  header?: string
  /** A first line above the question. */
  containerInfo?: string
  content?: string
  confirmText?: string
  cancleText?: string
  /** False: the user can only confirm. */
  cancelBtn?: boolean
  /** True: both buttons lead on, and a tap beside the question does neither. */
  mayWait?: boolean
  /** True: the app asks, not the screen, and the question outlives it. */
  stays?: boolean
  /** What is done when the user confirms: the question waits for it, and stays when it gives false. See `attempt`. */
  act?: () => Promise<boolean>
}

/**
 * Each question has a dialog of its own, and always an answer: Vant's showDialog never answers
 * when the back key closes it or another one takes its place, and the action that asked would wait for ever. Where no button
 * was tapped, the answer is undefined.
 */
function ask(
  { cancelBtn = true, mayWait = false, stays, act = async () => true, ...question }: Question,
  message: string | (() => VNode),
): Promise<boolean | undefined> {
  return new Promise((resolve, reject) => {
    const show = ref(false)
    const acts = ref(false)
    const me = { stays }
    let isDeclined = false
    function close() {
      show.value = false
      questions.delete(me)
      resolve(isDeclined ? false : undefined) // unless it was confirmed
    }
    async function confirm() {
      questions.delete(me)
      acts.value = true
      const isDone = await cover(act, { isShown: true }).catch(reject)
      acts.value = false
      if (isDone) resolve(true)
      if (isDone === false) questions.add(me)
      return isDone !== false
    }
    const dialog = createApp({
      setup() {
        if (!stays) watch(top, close) // the screen that asked is gone or covered
        return () =>
          h(Dialog, {
            show: show.value,
            title: question.header ?? '提示',
            message,
            confirmButtonText: question.confirmText ?? '确定',
            cancelButtonText: question.cancleText ?? '取消',
            showCancelButton: cancelBtn,
            cancelButtonDisabled: acts.value,
            closeOnClickOverlay: mayWait,
            keyboardEnabled: false,
            teleport: 'body',
            beforeClose(action: string) {
              isDeclined = action === 'cancel'
              return action !== 'confirm' || confirm()
            },
            'onUpdate:show': close,
            onClosed: () => dialog.unmount(),
          })
      },
    })
    dialog.mount(document.createElement('div'))
    show.value = true
    questions.add(me)
  })
}

/** Asks the user to confirm. */
export const submitPop = (question: Question = {}) =>
  ask(question, [question.containerInfo, question.content ?? '是否确认提交'].filter(Boolean).join('\n'))

const notices = new Set<string>()
const inTurn = createTurns()

/** Tells what the user has to read before he goes on: one notice after the other, the same once at a time. */
export function notify(content: string) {
  if (notices.has(content)) return
  notices.add(content)
  void inTurn(() => submitPop({ content, cancelBtn: false, stays: true })).then(() => notices.delete(content))
}

const textBox = (text: Ref<string>, props: Partial<FieldProps>) => () =>
  h(Field, {
    modelValue: text.value,
    'onUpdate:modelValue': (typed: string) => (text.value = typed),
    type: 'textarea',
    rows: 4,
    ...props,
  })

/** Asks for a reason, which stays for the screen's next question. Nothing comes back when the user cancels. */
export function useReason() {
  const invalidReasonText = ref('')
  const box = textBox(invalidReasonText, { maxlength: 50, placeholder: '请输入原因' })
  return async ({ act, ...question }: Omit<Question, 'act'> & { act?: (reason: string) => Promise<boolean> }) => {
    const isGiven = await ask({ ...question, act: act && (() => act(invalidReasonText.value)) }, box)
    return isGiven ? invalidReasonText.value : undefined
  }
}

/** Asks for a short text. Nothing comes back when the user cancels. */
export async function askText(question: Question, props: Partial<FieldProps>, old = '') {
  const text = ref(old)
  return (await ask(question, textBox(text, props))) ? text.value : undefined
}

/** The same for a remark on goods. */
export const askRemark = (old: string) =>
  askText(
    { header: '设置备注', confirmText: '确认' },
    { maxlength: 20, placeholder: '输入备注内容', formatter: speciahCharacters },
    old,
  )
