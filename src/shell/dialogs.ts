import { Dialog, Field, type FieldProps } from 'vant'
import { createApp, h, type Ref, ref, type VNode, watch } from 'vue'
import { removeEmoji } from '@/utils/text'
import { typingEnded } from './keyboard'
import { withOverlay } from './overlays'
import { prompts } from './popups'
import { createQueue } from './queue'
import { top } from './stack'

interface DialogOptions {
  header?: string
  /** A line above `content`. */
  containerInfo?: string
  content?: string
  confirmText?: string
  cancelText?: string
  /** True: confirming deletes or discards something. The button is red. */
  destroys?: boolean
  /** False: the user can only confirm. */
  canCancel?: boolean
  /** True: a tap outside the dialog closes it without the action of either button. */
  canDismiss?: boolean
  /** True: the dialog belongs to the app, not to the screen, and stays open when the screen changes. */
  stays?: boolean
  /** Runs when the user confirms. If it returns false, the dialog stays open: see `keepOpenOnError`. */
  act?: () => Promise<boolean>
}

/**
 * Opens a dialog. Resolves with true or false for its buttons, and with undefined if it was closed in another way.
 * Replaces Vant's showDialog, whose promise stays pending if the back key or another dialog closes it.
 */
function openDialog(
  { canCancel = true, canDismiss = false, stays, act = async () => true, ...options }: DialogOptions,
  message: string | (() => VNode),
): Promise<boolean | undefined> {
  return new Promise((resolve, reject) => {
    const show = ref(false)
    const isBusy = ref(false)
    const prompt = { stays }
    let isDeclined = false
    function close() {
      show.value = false
      prompts.delete(prompt)
      resolve(isDeclined ? false : undefined) // has no effect after confirm()
    }
    async function confirm() {
      prompts.delete(prompt)
      isBusy.value = true
      const isDone = await withOverlay(act, { hasOwnSpinner: true }).catch(reject)
      isBusy.value = false
      if (isDone) resolve(true)
      if (isDone === false) prompts.add(prompt)
      return isDone !== false
    }
    const dialog = createApp({
      setup() {
        if (!stays) watch(top, close) // the screen was closed or covered
        return () =>
          h(Dialog, {
            show: show.value,
            title: options.header ?? '提示',
            message,
            confirmButtonText: options.confirmText ?? '确定',
            cancelButtonText: options.cancelText ?? '取消',
            showCancelButton: canCancel,
            cancelButtonDisabled: isBusy.value,
            closeOnClickOverlay: canDismiss,
            keyboardEnabled: false,
            teleport: 'body',
            className: { destroys: options.destroys },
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
    prompts.add(prompt)
  })
}

/** Opens a dialog in which the user confirms something. */
export const askToConfirm = (options: DialogOptions = {}) =>
  openDialog(options, [options.containerInfo, options.content ?? '是否确认提交'].filter(Boolean).join('\n'))

const notices = new Set<string>()
const inTurn = createQueue()
/** Whether there are messages that the user hasn't confirmed yet. */
export const hasNotices = () => notices.size > 0

/** Shows a message that the user has to confirm. Several messages appear one after the other, equal ones only once. */
export function notify(content: string) {
  if (notices.has(content)) return
  notices.add(content)
  inTurn(async () => {
    await typingEnded()
    await askToConfirm({ content, canCancel: false, stays: true })
  }).then(() => notices.delete(content))
}

/** The keyboard's confirm key confirms the dialog. In a text of several lines it starts a new line. */
function confirmByKey({ key, target }: KeyboardEvent) {
  if (key !== 'Enter' || !(target instanceof HTMLInputElement)) return
  target.closest('.van-dialog')?.querySelector<HTMLElement>('.van-dialog__confirm')?.click()
}

const textBox = (text: Ref<string>, props: Partial<FieldProps>) => () =>
  h(Field, {
    modelValue: text.value,
    'onUpdate:modelValue': (typed: string) => (text.value = typed),
    onKeypress: confirmByKey,
    type: 'textarea',
    rows: 4,
    ...props,
  })

/**
 * Returns a function that asks why a document is voided and keeps the text for next time. Cancelling resolves with
 * undefined.
 */
export function useReason() {
  const invalidReasonText = ref('')
  const box = textBox(invalidReasonText, { maxlength: 50, placeholder: '请输入原因' })
  return async ({ act, ...options }: Omit<DialogOptions, 'act'> & { act?: (reason: string) => Promise<boolean> }) => {
    const isConfirmed = await openDialog(
      { destroys: true, ...options, act: act && (() => act(invalidReasonText.value)) },
      box,
    )
    return isConfirmed ? invalidReasonText.value : undefined
  }
}

/** Asks for a text. Resolves with undefined if the user cancels. */
export async function askText(options: DialogOptions, props: Partial<FieldProps>, initial = '') {
  const text = ref(initial)
  return (await openDialog(options, textBox(text, props))) ? text.value : undefined
}

/** Asks for a remark on goods. */
export const askRemark = (old: string) =>
  askText(
    { header: '设置备注', confirmText: '确认' },
    { maxlength: 20, placeholder: '输入备注内容', formatter: removeEmoji },
    old,
  )
