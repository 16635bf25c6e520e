/** Checks phone and identity card numbers. */

export const isMobile = (text: string) => /^1[3-9]\d{9}$/.test(text)

/** Accepts only certain prefixes. Newer ones such as 192 are missing. */
export const isKnownMobile = (text: string) => /^1(3\d|4[5679]|5[0-35-9]|6[56]|7\d|8\d|9[189])\d{8}$/.test(text)

/** 18 characters including the date of birth. The check digit is not verified. */
export const isIdCard = (text: string) =>
  /^[1-9]\d{5}(19|20)\d{2}(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/.test(text)
