interface Pixel {
  x: number
  y: number
}

/** How far the arrows lie apart, and how long and wide they are. */
const gap = 80
const length = 7
const width = 5

/** Arrow heads along a line, each of three points. */
export function arrowsOn(line: Pixel[]) {
  const heads: [number, number][][] = []
  let ahead = gap / 2 // to the next one
  line.forEach((from, index) => {
    const to = line[index + 1] ?? from
    const distance = Math.hypot(to.x - from.x, to.y - from.y)
    const [x, y] = [(to.x - from.x) / distance, (to.y - from.y) / distance]
    for (; ahead <= distance; ahead += gap) {
      const at = (along: number, across: number): [number, number] => [
        from.x + x * (ahead + along) - y * across,
        from.y + y * (ahead + along) + x * across,
      ]
      heads.push([at(-length, width), at(0, 0), at(-length, -width)])
    }
    ahead -= distance
  })
  return heads
}
