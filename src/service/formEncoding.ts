const encode = (text: string) =>
  encodeURIComponent(text).replace(/[!'()*]/g, (char) => `%${char.charCodeAt(0).toString(16).toUpperCase()}`)

function pairs(value: unknown, name = ''): string[] {
  if (value === undefined) return []
  if (value === null || typeof value !== 'object') return [`${encode(name)}=${encode(String(value ?? ''))}`]
  return Object.entries(value).flatMap(([key, inner]) => pairs(inner, name ? `${name}[${key}]` : key))
}

/** Encodes parameters as a form. Nested objects and lists get names in brackets: list[0][id]. */
export const encodeForm = (params: object) => pairs(params).join('&')
