const numerals = (number: string) =>
  [...number]
    .map(
      (digit, index) =>
        '零壹贰叁肆伍陆柒捌玖'[Number(digit)] + (digit === '0' ? '' : ['仟', '佰', '拾', ''].at(index - number.length)),
    )
    .join('')
    .replace(/零+/g, '零')
    .replace(/零$/, '')

/** An amount below a hundred million in capital numerals, as it stands on documents. */
export function capital(amount: number) {
  const [, high, low, tenths, hundredths] = amount.toFixed(2).match(/^(\d*?)(\d{1,4})\.(\d)(\d)$/)!
  const whole = `${high && `${numerals(high)}万`}${numerals(low)}` || '零'
  const parts = [Number(tenths) && `${numerals(tenths)}角`, Number(hundredths) && `${numerals(hundredths)}分`]
  return `${whole}元${parts.filter(Boolean).join('') || '整'}`
}
