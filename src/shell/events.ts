/** App-wide events. Their handlers run synchronously. */
type Event =
  /** Emitted when the home tab is created. */
  'homeOpened' | 'signedOut'

const handlers: Record<Event, Set<() => void>> = { homeOpened: new Set(), signedOut: new Set() }

export const listen = (event: Event, handler: () => void) => void handlers[event].add(handler)
export const emit = (event: Event) => {
  for (const handler of handlers[event]) handler()
}
