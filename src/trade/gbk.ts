let codes: Map<string, number[]> | undefined

/** The browser only decodes GBK, so the table is read off its decoder. */
function readTable() {
  const table = new Map<string, number[]>()
  const decoder = new TextDecoder('gbk')
  for (let high = 0x81; high <= 0xfe; high++) {
    for (let low = 0x40; low <= 0xfe; low++) {
      const char = decoder.decode(new Uint8Array([high, low]))
      if (char.length === 1 && char !== '\ufffd' && !table.has(char)) table.set(char, [high, low])
    }
  }
  return table
}

/** What GBK doesn't know becomes a question mark. */
export function encodeGbk(text: string) {
  codes ??= readTable()
  return new Uint8Array([...text].flatMap((char) => (char < '\x80' ? char.charCodeAt(0) : (codes!.get(char) ?? 0x3f))))
}
