/** Overlays that block taps while the user waits for something to finish. */
import { computed, shallowReactive } from 'vue'
import { blurInput } from './keyboard'
import { isPromptOpen, until } from './popups'
import { type Overlay, top } from './stack'

const appOverlays = shallowReactive(new Set<Overlay>())
/** The overlays of the app and of the top screen. None while a dialog is open, or the user couldn't answer it. */
export const visibleOverlays = computed(() => (isPromptOpen.value ? [] : [...appOverlays, ...top.value.overlays]))
const locksScreen = ({ canLeave }: Overlay) => !canLeave
/** True while a write is pending: the user can't go back, and keys are ignored. */
export const isScreenLocked = computed(() => visibleOverlays.value.some(locksScreen))

/** Shows an overlay until `work` has succeeded or failed. */
export async function withOverlay<T>(work: () => Promise<T>, overlay: Overlay = {}): Promise<T> {
  const overlays = overlay.stays ? appOverlays : top.value.overlays
  if (!overlay.canLeave) blurInput()
  overlays.add(overlay)
  try {
    return await work()
  } finally {
    overlays.delete(overlay)
  }
}

/**
 * Runs a callback that the user didn't trigger, such as opening a notification. If a write is pending, the callback
 * waits until the write and all its dialogs are finished.
 */
export function whenUnlocked(run: () => void) {
  const isUnlocked = () => ![...top.value.overlays].some(locksScreen)
  if (isUnlocked()) run()
  else until(isUnlocked).then(run)
}

/** Contains a function for each pending request that stops waiting for its response. */
export const pendingResponses = shallowReactive(new Set<() => void>())
/** Makes all pending requests fail as if they had timed out. The service may still process them. */
export const stopWaiting = () => {
  for (const stop of pendingResponses) stop()
}
