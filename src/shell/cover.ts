/** A cover takes the user's taps while he waits for what he has begun. */
import { computed, shallowReactive } from 'vue'
import { leaveField } from './keyboard'
import { isAsked, until } from './popups'
import { top } from './stack'

/** Work for which the user waits. */
export interface Wait {
  /** What he reads meanwhile. */
  message?: string
  /** What he has tapped shows that he waits. */
  isShown?: boolean
  /** Nothing is changed by it: he need not see its end. */
  mayLeave?: boolean
}

/** What the user waits for on this screen. While he is asked something, he waits for nothing. */
export const waits = computed(() => (isAsked.value ? [] : [...top.value.waits]))
const holds = ({ mayLeave }: Wait) => !mayLeave
/** Only the work itself leads away from here. */
export const isHeld = computed(() => waits.value.some(holds))

/** Covers the screen until the work has ended, however it ends. */
export async function cover<T>(work: () => Promise<T>, wait: Wait = {}): Promise<T> {
  const { waits } = top.value
  if (!wait.mayLeave) leaveField()
  waits.add(wait)
  try {
    return await work()
  } finally {
    waits.delete(wait)
  }
}

/**
 * For what isn't the user's doing, such as a notification: it comes between him and his work only when that is done, with all
 * that he is asked on the way.
 */
export function whenFree(run: () => void) {
  const isFree = () => ![...top.value.waits].some(holds)
  if (isFree()) run()
  else void until(isFree).then(run)
}

/** Ends the wait for each answer that is under way. */
export const awaited = shallowReactive(new Set<() => void>())
/** The user waits no longer, as on a dead network. What he has begun goes on without an answer. */
export const giveUp = () => {
  for (const end of awaited) end()
}
