/** Money is counted in cents: sums of amounts with decimals lose some. */
export const toCents = (amount: number | string | undefined) => Math.round(Number(amount ?? 0) * 100) || 0

/** With two decimals, as people read it. */
export const toYuan = (cents: number) => (cents / 100).toFixed(2)

/** What some lines come to. Prices may have more than two decimals: only the sum is rounded. */
export function costOf(lines: { num?: number | string; price?: number | string }[]) {
  const cents = lines.reduce((sum, { num = 0, price = 0 }) => sum + Number(num) * Number(price) * 100, 0)
  return toYuan(Math.round(Number(cents.toFixed(4))))
}

/** An amount of the service's, as it stands on the screen. */
export const yuan = (amount?: number | string) => `￥${toYuan(toCents(amount))}`

/** One that mostly is none, without its sign. */
export const briefAmount = (amount?: number | string) => (Number(amount) ? toYuan(toCents(amount)) : '0')

/** A figure that stands for itself: above `most` yuan it is told in units of 10000. */
export function figure(amount: number | string | undefined | null, most = 10000) {
  if (amount == null) return { unit: '元' }
  const cents = toCents(amount)
  return cents > toCents(most) ? { unit: '万元', text: toYuan(cents / 10000) } : { unit: '元', text: toYuan(cents) }
}
