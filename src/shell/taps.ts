/** A tap is for what the user saw when he aimed. What has come under his finger since then takes none for a moment. */
import { watch } from 'vue'
import { top } from './stack'

/** Takes the taps on all that an element shows, or on a part of it. A finger that moves still scrolls it. */
function shield(over: Element, time: number, part?: DOMRect, name = '') {
  const element = document.createElement('div')
  element.className = `shield ${name}`
  if (part) {
    const box = over.getBoundingClientRect()
    const [left, top] = [part.left - box.left, part.top - box.top + over.scrollTop]
    element.style.cssText = `left:${left}px; top:${top}px; width:${part.width}px; height:${part.height}px`
  }
  if (over === document.body) over.append(element)
  else over.prepend(element) // the last elements of a screen have a look of their own
  element.animate([], time).onfinish = () => element.remove()
}

watch(top, () => shield(document.body, 300))

/** What lists are made of. When one of them comes or goes, all that follows it moves. */
const isRow = (node: Node) => node instanceof Element && node.matches('.card, .row, .van-cell, tr')

function followerOf({ addedNodes, removedNodes, nextSibling, target }: MutationRecord) {
  const next = nextSibling instanceof CharacterData ? nextSibling.nextElementSibling : (nextSibling as Element | null)
  const follower = next ?? (target as Element).nextElementSibling
  const isShown = follower?.isConnected && [...addedNodes, ...removedNodes].some(isRow) && !follower.closest('.covered')
  return isShown ? [follower] : []
}

new MutationObserver((records) => {
  const moved = new Set(records.flatMap(followerOf))
  const added = moved.size ? records.flatMap(({ addedNodes }) => [...addedNodes]) : []
  for (const node of added) moved.delete(node as Element)
  const [first] = moved
  if (!first) return
  const over = first.closest('.van-popup, .screen') ?? document.body
  const { left, width, bottom } = over.getBoundingClientRect()
  const begin = Math.min(...[...moved].map((one) => one.getBoundingClientRect().top))
  if (begin < bottom) shield(over, 300, new DOMRect(left, begin, width, bottom - begin), 'rows')
}).observe(document.querySelector('#app')!, { subtree: true, childList: true })

/** Where the last tap was: a second one may follow. */
let last = { x: 0, y: 0, time: 0, screen: top.value }
/** For what comes up there: a popup, or what something lay over that has gone. */
export function shieldPlace(over: Element = document.body) {
  const time = Math.max(300, last.time + 700 - performance.now())
  shield(over, time, new DOMRect(last.x - 30, last.y - 30, 60, 60))
}

/** Sees what the last tap met go. */
const gone = new ResizeObserver(([{ target }]) => {
  if (target.getClientRects().length || last.screen !== top.value) return
  gone.disconnect()
  shieldPlace(document.querySelector('.layer:not(.covered) > .screen')!)
})

function remember({ target, clientX: x, clientY: y, pointerType }: PointerEvent) {
  const met = target as Element
  if (pointerType !== 'touch' || met.matches('.shield')) return
  last = { x, y, time: performance.now(), screen: top.value }
  gone.disconnect()
  gone.observe(met.closest('button, a, label, [role], .van-cell, .card') ?? met)
}
addEventListener('click', (event) => remember(event as PointerEvent), true)
