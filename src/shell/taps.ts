/** A tap is for what the user saw when he aimed. What has come under his finger since then takes none for a moment. */
import { watch } from 'vue'
import { top } from './stack'

/** Lies over something for a time and takes its taps. */
function createShield(name: string) {
  const element = document.createElement('div')
  element.className = name
  let lasting: Animation | undefined
  return (over: Element, time: number, place = '') => {
    lasting?.cancel()
    element.style.translate = place
    over.append(element)
    lasting = element.animate([], time)
    lasting.onfinish = () => element.remove()
  }
}

const cover = createShield('shield')
/** For a screen that comes up, and for rows that move. */
const shield = () => cover(document.body, 300)
watch(top, shield)

/** What lists are made of. When one of them comes or goes, those below it move. */
const isRow = (node?: Node | null): node is Element =>
  node instanceof Element && node.matches('.card, .row, .van-cell, tr')
const isShown = (row: Element) => row.isConnected && !row.closest('.covered')

new MutationObserver((records) => {
  const added = new Set(records.flatMap(({ addedNodes }) => [...addedNodes]))
  const hasMoved = ({ addedNodes, removedNodes, nextSibling }: MutationRecord) => {
    const next = nextSibling instanceof Text ? nextSibling.nextSibling : nextSibling
    return isRow(next) && isShown(next) && !added.has(next) && [...addedNodes, ...removedNodes].some(isRow)
  }
  if (records.some(hasMoved)) shield()
}).observe(document.querySelector('#app')!, { subtree: true, childList: true })

/** Where the last tap was: a second one may follow. */
let last = { x: 0, y: 0, time: 0, screen: top.value }
const coverPlace = createShield('shield place')
/** For what comes up there: a popup, or what something lay over that has gone. */
export function shieldPlace(over: Element = document.body) {
  const box = over.getBoundingClientRect()
  const time = Math.max(300, last.time + 700 - performance.now())
  coverPlace(over, time, `${last.x - box.left}px ${last.y - box.top + over.scrollTop}px`)
}

/** Sees what the last tap met go. */
const gone = new ResizeObserver(([{ target }]) => {
  if (target.getClientRects().length || last.screen !== top.value) return
  gone.disconnect()
  shieldPlace(document.querySelector('.layer:not(.covered) > .screen')!) // the finger can still scroll it
})

function remember({ target, clientX: x, clientY: y, pointerType }: PointerEvent) {
  const met = target as Element
  if (pointerType !== 'touch' || met.matches('.shield')) return
  last = { x, y, time: performance.now(), screen: top.value }
  gone.disconnect()
  gone.observe(met.closest('button, a, label, [role], .van-cell, .card') ?? met)
}
addEventListener('click', (event) => remember(event as PointerEvent), true)
