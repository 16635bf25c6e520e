/** Money is calculated in cents, because sums of decimal numbers have rounding errors. */
export const toCents = (amount: number | string | undefined) => Math.round(Number(amount ?? 0) * 100) || 0

/** Formats cents as yuan with two decimals. */
export const toYuan = (cents: number) => (cents / 100).toFixed(2)

/** Returns the total of some lines. Prices may have more than two decimals, so only the total is rounded. */
export function costOf(lines: { num?: number | string; price?: number | string }[]) {
  const cents = lines.reduce((sum, { num = 0, price = 0 }) => sum + Number(num) * Number(price) * 100, 0)
  return toYuan(Math.round(Number(cents.toFixed(4))))
}

/** Formats an amount with "￥" and two decimals. */
export const yuan = (amount?: number | string) => `￥${toYuan(toCents(amount))}`

/** Formats an amount without "￥", and 0 as "0". */
export const briefAmount = (amount?: number | string) => (Number(amount) ? toYuan(toCents(amount)) : '0')

/** Formats a key figure: amounts above `most` yuan are shown in units of 10000. */
export function figure(amount: number | string | undefined | null, most = 10000) {
  if (amount == null) return { unit: '元' }
  const cents = toCents(amount)
  return cents > toCents(most) ? { unit: '万元', text: toYuan(cents / 10000) } : { unit: '元', text: toYuan(cents) }
}
