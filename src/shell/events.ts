/** App-wide events. Each has one handler, which runs synchronously. */
type Event =
  /** Emitted when the home tab is created. Starts position reports if the user has deliveries today. */
  'startAddRouteRecord' | 'signedOut'

const handlers = new Map<Event, () => void>()

export const listen = (event: Event, handler: () => void) => void handlers.set(event, handler)
export const emit = (event: Event) => handlers.get(event)?.()
