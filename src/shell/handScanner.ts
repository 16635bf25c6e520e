/** Hand scanners type a code like a very fast keyboard and end with Enter. This module decides where the code goes. */
import { onScanned } from '@/platform/scan'
import { delay } from '@/utils/timing'
import { isScreenLocked, visibleOverlays } from './overlays'
import { isPopupOpen } from './popups'
import { createQueue } from './queue'
import { top } from './stack'

/** What was typed without a pause. `fastKeys` is how many keys came as fast as only scanners type. */
let burst = { text: '', fastKeys: 0, lastKeyTime: 0, startedInInput: false }
/**
 * The input that has the focus now, and its text before the burst. `isSelected`: the user hadn't typed there yet.
 * `missing` is how many characters came before this input got the focus, for example because a screen has opened
 * meanwhile.
 */
let focused = { input: undefined as HTMLInputElement | undefined, textBefore: '', isSelected: false, missing: 0 }
/** The last code that was processed. One that still waits, or was dropped, hasn't opened an input. */
let lastCode = ''
// An input that opens after a tap may belong to other goods.
addEventListener('pointerdown', () => (lastCode = ''), true)

/** Returns false if the target has handled the code itself. */
const sendCode = (target: Element, text: string) =>
  target.dispatchEvent(new CustomEvent('scan', { detail: text, cancelable: true }))

/** The search box of the open popup, or else the scan button or the search box of the top screen. */
const findTarget = () =>
  ['.van-popup .van-search', '.scan-button', '.van-search']
    .flatMap((selector) => [...document.querySelectorAll<HTMLElement>(selector)].reverse())
    .find((element) => element.getClientRects().length && !element.closest('.covered'))

/** A dialog or popup covers the place for codes. */
const isCovered = () => isPopupOpen() && !findTarget()?.closest('.van-popup')

const inTurn = createQueue()

/**
 * Searches for the code, or answers the scan button as the camera would. While a write is pending, or a dialog or popup
 * covers the screen, the code waits. It is dropped if another screen has opened by then.
 */
async function deliver(text: string) {
  if (onScanned.value) return onScanned.value({ text, isQrCode: false })
  const screen = top.value
  await inTurn(async () => {
    while (visibleOverlays.value.length || isCovered()) await delay(100)
    const target = screen === top.value && findTarget()
    if (!target) return
    lastCode = text
    if (!sendCode(target, text) || target.matches('.van-search')) return
    target.click() // has to call `scanCode` before its first `await`: otherwise the code is lost and the camera opens
    onScanned.value?.({ text, isQrCode: false })
    await delay() // the next code waits for the overlay of this one: the button would ignore it now
  })
}

/**
 * Handles Enter. Returns true if a scanner has typed a code and Enter must do nothing else, false if the user has typed
 * or the code belongs in the focused text input. Without a focused input, scanners may be slow.
 */
function handleEnter() {
  const { text, fastKeys, startedInInput } = burst
  const { input, textBefore, isSelected, missing } = focused
  const isTyped = startedInInput && !!input && fastKeys < text.length / 2 // users only type in inputs
  if (isTyped || text.length < 4) return false
  const isReadTwice = text === lastCode
  if (onScanned.value) lastCode = text
  if (input?.inputMode === 'decimal') {
    input.value = textBefore
    // <NumberInput> removes the code and keeps what the user typed before. Vant's Field only knows the event `input`.
    if (sendCode(input, text.slice(missing))) input.dispatchEvent(new Event('input', { bubbles: true }))
    // The input that the first code has opened still waits for the quantity: without the focus, that would be lost.
    if (isReadTwice && isSelected && (isCovered() || !findTarget())) input.focus()
  } else if (input) {
    if (input.closest('.van-dialog')) return true // a scan must not confirm a dialog
    const isForInput = onScanned.value || input.closest('.van-search') || !findTarget()?.matches('.scan-button')
    if (isForInput && !missing) return false
    // The input has only the end of the code. Or goods are scanned on this screen, and a name or remark still has the focus.
    input.value = textBefore
    input.dispatchEvent(new Event('input', { bubbles: true }))
    input.blur()
  }
  deliver(text)
  return true
}

/** Enter and space only work in inputs: a scanner must not press buttons. While a write is pending, no key works. */
function filterKey(event: KeyboardEvent) {
  const { key, target, timeStamp, type } = event
  const input =
    target instanceof Element && target.matches('input, textarea') && !isScreenLocked.value
      ? (target as HTMLInputElement)
      : undefined
  let isBlocked = isScreenLocked.value || (!input && (key === 'Enter' || key === ' '))
  if (type === 'keydown') {
    const pause = timeStamp - burst.lastKeyTime
    // Scanners may pause within a code. But in an input, the user may have typed a quantity just before the scan.
    const isNew = !burst.text || pause > (burst.startedInInput && burst.fastKeys < 2 ? 300 : 500)
    if (isNew) burst = { text: '', fastKeys: 0, lastKeyTime: 0, startedInInput: !!input }
    else if (pause < 70) burst.fastKeys++ // nobody types several keys that fast
    if (isNew || input !== focused.input) {
      const { value = '', selectionStart, selectionEnd } = input ?? {}
      const isSelected = Number(selectionEnd) - Number(selectionStart) === value.length
      focused = { input, textBefore: value, isSelected, missing: burst.text.length }
    }
    burst.lastKeyTime = timeStamp
    if (key.length === 1) burst.text += key
    if (key === 'Enter') {
      if (handleEnter()) isBlocked = true
      burst.text = ''
    }
  }
  if (!isBlocked) return
  event.preventDefault()
  event.stopPropagation()
}
addEventListener('keydown', filterKey, true)
addEventListener('keyup', filterKey, true)
