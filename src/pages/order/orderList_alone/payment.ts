/** The amounts of a payment, in cents, and the rules between them. */
export interface Entry {
  received: number
  /** The unpaid rest is waived, as a deduction or as a rebate. */
  isDeduction: boolean
  rebate: number
}

/** The waived amount without the rebate. */
export const deductionOf = ({ received, isDeduction, rebate }: Entry, due: number) =>
  isDeduction ? Math.max(0, due - received - rebate) : 0

/** The overpaid amount, if the company accepts overpayments. */
export const premiumOf = ({ received, isDeduction }: Entry, due: number, acceptsPremium?: boolean) =>
  acceptsPremium && !isDeduction ? Math.max(0, received - due) : 0

/** Sets the received amount; the unpaid rest becomes the rebate. Returns true if the amount was too high. */
export function applyReceived(entry: Entry, amount: number, due: number, acceptsPremium?: boolean) {
  const min = entry.isDeduction ? 0 : 1
  const isTooMuch = amount > due && (entry.isDeduction || !acceptsPremium)
  entry.received = Math.max(min, isTooMuch ? due : amount)
  entry.rebate = Math.max(0, due - entry.received)
  return isTooMuch
}

export function applyRebate(entry: Entry, amount: number, due: number) {
  entry.rebate = Math.min(Math.max(0, amount), due - entry.received)
}
