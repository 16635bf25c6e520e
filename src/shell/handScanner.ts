/** Hand scanners type a code like a very fast keyboard and end with Enter. This module decides where the code goes. */
import { onScanned } from '@/platform/scan'
import { delay } from '@/utils/util'
import { isScreenLocked, visibleOverlays } from './overlays'
import { isPopupOpen } from './popups'
import { createQueue } from './queue'
import { top } from './stack'

/** What was typed without a pause, and the times of the first and the last key. */
let code = ''
let start = 0
let lastKey = 0

const sendCode = (box: Element, text: string) => box.dispatchEvent(new CustomEvent('scan', { detail: text }))

/** The search box of the open popup, or else the scan button or the search box of the top screen. */
const findTarget = () =>
  ['.van-popup .van-search', '.scan-button', '.van-search']
    .flatMap((selector) => [...document.querySelectorAll<HTMLElement>(selector)].reverse())
    .find((element) => element.getClientRects().length && !element.closest('.covered'))

const inTurn = createQueue()

/**
 * Searches for the code, or answers the scan button as the camera would. While a write is pending, or a dialog or popup
 * covers the screen, the code waits. It is dropped if another screen has opened by then.
 */
async function deliver(text: string) {
  if (onScanned.value) return onScanned.value({ text, isQrCode: false })
  const screen = top.value
  await inTurn(async () => {
    while (visibleOverlays.value.length || (isPopupOpen() && !findTarget()?.closest('.van-popup'))) await delay(100)
    const target = screen === top.value && findTarget()
    if (!target) return
    if (target.matches('.van-search')) return sendCode(target, text)
    target.click()
    onScanned.value?.({ text, isQrCode: false })
  })
}

/**
 * Called for Enter. Returns false if it keeps its usual effect: a text input contains the code, or the user has typed.
 * Without a focused input, slow scanners work, too.
 */
function takeCode(input?: HTMLInputElement) {
  const isTyped = !!input && lastKey - start >= 50 * code.length // nobody types four characters and Enter that fast
  if (isTyped || code.length < 4) return false
  if (input && input.inputMode !== 'decimal') return !!input.closest('.van-dialog') // a scan must not confirm a dialog
  if (input) sendCode(input, code) // a number input removes the code and keeps what the user typed before
  deliver(code)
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
    const longestPause = input ? 150 : 500 // in an input, the user may have typed a quantity just before the scan
    if (!code || timeStamp - lastKey > longestPause) [code, start] = ['', timeStamp]
    lastKey = timeStamp
    if (key.length === 1) code += key
    if (key === 'Enter') {
      if (takeCode(input)) isBlocked = true
      code = ''
    }
  }
  if (!isBlocked) return
  event.preventDefault()
  event.stopPropagation()
}
addEventListener('keydown', filterKey, true)
addEventListener('keyup', filterKey, true)
