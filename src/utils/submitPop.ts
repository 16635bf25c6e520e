import { type DialogOptions, Field, showConfirmDialog, showDialog } from 'vant'
import { h, ref } from 'vue'

interface Question {
  header?: string
  /** A first line above the question. */
  containerInfo?: string
  content?: string
  confirmText?: string
  cancleText?: string
  /** False: the user can only confirm. */
  cancelBtn?: boolean
}

function ask({ cancelBtn = true, ...question }: Question, message: DialogOptions['message']): Promise<boolean> {
  const options = {
    title: question.header ?? '提示',
    message,
    confirmButtonText: question.confirmText ?? '确定',
    cancelButtonText: question.cancleText ?? '取消',
    closeOnPopstate: cancelBtn,
  }
  return (cancelBtn ? showConfirmDialog(options) : showDialog(options)).then(
    () => true,
    () => false,
  )
}

/** Asks the user to confirm. */
export const submitPop = (question: Question = {}) =>
  ask(question, [question.containerInfo, question.content ?? '是否确认提交'].filter(Boolean).join('\n'))

/** Asks for a reason, which stays for the screen's next question. Nothing comes back when the user cancels. */
export function useReason() {
  const invalidReasonText = ref('')
  const box = () =>
    h(Field, {
      modelValue: invalidReasonText.value,
      'onUpdate:modelValue': (text: string) => (invalidReasonText.value = text),
      type: 'textarea',
      rows: 3,
      maxlength: 50,
      placeholder: '请输入原因',
    })
  return async (question: Question) => ((await ask(question, box)) ? invalidReasonText.value : undefined)
}
