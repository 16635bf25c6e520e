/** Texts that the user sees or types. */

/** True for null, undefined, "null" and what loosely equals an empty text, such as 0 and []. False for {}. */
export const isEmpty = (value: unknown) =>
  // biome-ignore lint/suspicious/noDoubleEquals: the loose comparison is intended
  value === null || value === undefined || value === 'null' || value == ''

/** Template tag for texts with data of the service: null, undefined and NaN become empty. */
export const phrase = (texts: TemplateStringsArray, ...values: unknown[]) =>
  String.raw({ raw: texts }, ...values.map((value) => (Number.isNaN(value) ? '' : (value ?? ''))))

/** Removes emoji and pictographs. Symbols such as "Ⅱ", "①" and "™" stay, unless a variation selector makes them emoji. */
export const removeEmoji = (text: string) =>
  text.replace(/(\p{Emoji}[\uFE0F\u20E3]+|\p{Emoji_Presentation}|[\u{1F000}-\u{1FBFF}])\u200D?/gu, '')

/** Replaces the four characters after the first `start` with "*". */
export const maskText = (text: string, start: number) => text && `${text.slice(0, start)}****${text.slice(start + 4)}`

/** Formats a file size. Decimals are cut off, not rounded. */
export function formatFileSize(bytes: number) {
  const cut = (size: number) => Math.floor(size * 100) / 100
  if (bytes < 1024) return `${bytes}B`
  return bytes < 1024 ** 2 ? `${cut(bytes / 1024)}KB` : `${cut(bytes / 1024 ** 2)}M`
}

/** Returns the URL of a goods picture in the size for lists. Signed URLs already have a query. */
export const thumbnailUrl = (link: string) => `${link}${link.includes('?') ? '&' : '?'}w=240&h=240`
