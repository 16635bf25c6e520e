/** What screens tell the app root. A handler runs inside the emit. */
interface Events {
  /** The home tab is there: a driver's positions may have to be reported. */
  startAddRouteRecord: undefined
  /** Minutes between two reports of the position. */
  pullPositioningInterval: number | string
  /** The customers on the driver's route, the nearest first, as JSON text. */
  customerListInfo: string
  /** The route is known: reporting starts anew. */
  addItemLotion: true
  signedOut: undefined
}

const handlers = new Map<keyof Events, (payload: never) => void>()

export const listen = <E extends keyof Events>(event: E, handler: (payload: Events[E]) => void) =>
  void handlers.set(event, handler)

export const emit = <E extends keyof Events>(event: E, ...payload: Events[E] extends undefined ? [] : [Events[E]]) =>
  handlers.get(event)?.(payload[0] as never)
