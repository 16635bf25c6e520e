/** What screens tell the app root. A handler runs inside the emit. */
type Event =
  /** The home tab is there: a driver's positions may have to be reported. */
  'startAddRouteRecord' | 'signedOut'

const handlers = new Map<Event, () => void>()

export const listen = (event: Event, handler: () => void) => void handlers.set(event, handler)
export const emit = (event: Event) => handlers.get(event)?.()
