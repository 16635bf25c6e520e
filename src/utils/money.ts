/** Money is counted in cents: sums of amounts with decimals lose some. */
export const toCents = (amount: number | string | undefined) => Math.round(Number(amount ?? 0) * 100)

/** With two decimals, as people read it. */
export const toYuan = (cents: number) => (cents / 100).toFixed(2)

/** An amount of the service's, as it stands on the screen. */
export const yuan = (amount?: number | string) => `￥${toYuan(toCents(amount))}`
