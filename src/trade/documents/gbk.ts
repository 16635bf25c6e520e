let codes: Map<string, number[]> | undefined

/** Browsers can only decode GBK, so the table is built with the decoder. */
function buildTable() {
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

/** Characters that GBK doesn't have become question marks. */
export function encodeGbk(text: string) {
  codes ??= buildTable()
  return new Uint8Array([...text].flatMap((char) => (char < '\x80' ? char.charCodeAt(0) : (codes!.get(char) ?? 0x3f))))
}
