interface Pixel {
  x: number
  y: number
}

/** Pixels between two arrows; length and half width of an arrow head. */
const gap = 80
const length = 7
const width = 5

/** Returns the arrow heads along a line, each as three points. */
export function arrowsOn(line: Pixel[]) {
  const heads: [number, number][][] = []
  let nextArrow = gap / 2 // distance from the start of the segment
  line.forEach((from, index) => {
    const to = line[index + 1] ?? from
    const distance = Math.hypot(to.x - from.x, to.y - from.y)
    const [x, y] = [(to.x - from.x) / distance, (to.y - from.y) / distance]
    for (; nextArrow <= distance; nextArrow += gap) {
      const at = (along: number, across: number): [number, number] => [
        from.x + x * (nextArrow + along) - y * across,
        from.y + y * (nextArrow + along) + x * across,
      ]
      heads.push([at(-length, width), at(0, 0), at(-length, -width)])
    }
    nextArrow -= distance
  })
  return heads
}
