/** What is received for an order, let off and rebated: in cents, with the rules that hold between them. */
export interface Entry {
  received: number
  /** Part of what is due is let off. */
  isDeduction: boolean
  rebate: number
}

/** What is let off besides the rebate. */
export const deductionOf = ({ received, isDeduction, rebate }: Entry, due: number) =>
  isDeduction ? Math.max(0, due - received - rebate) : 0

/** What is received in excess, where the company takes it. */
export const premiumOf = ({ received, isDeduction }: Entry, due: number, takesMore?: boolean) =>
  takesMore && !isDeduction ? Math.max(0, received - due) : 0

/** A receipt that was typed: all that it leaves open becomes rebate. Gives whether it was more than may be paid. */
export function receive(entry: Entry, typed: number, due: number, takesMore?: boolean) {
  const least = entry.isDeduction ? 0 : 1
  const isTooMuch = typed > due && !(takesMore && !entry.isDeduction)
  entry.received = Math.max(least, isTooMuch ? due : typed)
  entry.rebate = Math.max(0, due - entry.received)
  return isTooMuch
}

export function rebate(entry: Entry, typed: number, due: number) {
  entry.rebate = Math.min(Math.max(0, typed), due - entry.received)
}
