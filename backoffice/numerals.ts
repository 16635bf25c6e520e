const digitsToNumerals = (number: string) =>
  [...number]
    .map(
      (digit, index) =>
        '零壹贰叁肆伍陆柒捌玖'[Number(digit)] + (digit === '0' ? '' : ['仟', '佰', '拾', ''].at(index - number.length)),
    )
    .join('')
    .replace(/零+/g, '零')
    .replace(/零$/, '')

/** An amount below 100 million in Chinese capital numerals, as printed on documents. */
export function toCapitalNumerals(amount: number) {
  const [, high, low, tenths, hundredths] = amount.toFixed(2).match(/^(\d*?)(\d{1,4})\.(\d)(\d)$/)!
  const whole = `${high && `${digitsToNumerals(high)}万`}${digitsToNumerals(low)}` || '零'
  const parts = [
    Number(tenths) && `${digitsToNumerals(tenths)}角`,
    Number(hundredths) && `${digitsToNumerals(hundredths)}分`,
  ]
  return `${whole}元${parts.filter(Boolean).join('') || '整'}`
}
