/** Prevents accidental taps: content that has just appeared or moved ignores taps for a moment. */
import { watch } from 'vue'
import { top } from './stack'

/** Blocks taps on an element, or on an area of it, for `duration` milliseconds. Scrolling still works. */
function addShield(container: Element, duration: number, area?: DOMRect, className = '') {
  const shield = document.createElement('div')
  shield.className = `shield ${className}`
  if (area) {
    const box = container.getBoundingClientRect()
    const [left, top] = [area.left - box.left, area.top - box.top + container.scrollTop]
    shield.style.cssText = `left:${left}px; top:${top}px; width:${area.width}px; height:${area.height}px`
  }
  if (container === document.body) container.append(shield)
  else container.prepend(shield) // at the end it would break the :last-child styles of a screen
  shield.animate([], duration).onfinish = () => shield.remove()
}

watch(top, () => {
  addShield(document.body, 300)
  blockDoubleTap()
})

const isRow = (node: Node) => node instanceof Element && node.matches('.card, .row, .van-cell, tr')

/** The first element that moves because rows above it were added or removed, if it is visible. */
function findMoved({ addedNodes, removedNodes, nextSibling, target }: MutationRecord) {
  const next = nextSibling instanceof CharacterData ? nextSibling.nextElementSibling : (nextSibling as Element | null)
  const follower = next ?? (target as Element).nextElementSibling
  const hasMoved =
    follower?.isConnected && [...addedNodes, ...removedNodes].some(isRow) && !follower.closest('.covered')
  return hasMoved ? [follower] : []
}

new MutationObserver((records) => {
  const moved = new Set(records.flatMap(findMoved))
  const added = moved.size ? records.flatMap(({ addedNodes }) => [...addedNodes]) : []
  for (const node of added) moved.delete(node as Element)
  const [first] = moved
  if (!first) return
  const container = first.closest('.van-popup, .screen') ?? document.body
  const { left, width, bottom } = container.getBoundingClientRect()
  const areaTop = Math.min(...[...moved].map((element) => element.getBoundingClientRect().top))
  if (areaTop < bottom) addShield(container, 300, new DOMRect(left, areaTop, width, bottom - areaTop), 'rows')
}).observe(document.querySelector('#app')!, { subtree: true, childList: true })

let lastTap = { x: 0, y: 0, time: 0, screen: top.value }

/** Blocks a second tap where the last one was, because something else has just appeared there. */
export function blockDoubleTap(container: Element = document.body) {
  const duration = Math.max(300, lastTap.time + 700 - performance.now())
  addShield(container, duration, new DOMRect(lastTap.x - 30, lastTap.y - 30, 60, 60))
}

/** Detects that the tapped element has disappeared while its screen is still open. */
const tappedObserver = new ResizeObserver((entries) => {
  for (const { target } of entries) {
    if (target.getClientRects().length || lastTap.screen !== top.value) continue
    tappedObserver.unobserve(target)
    blockDoubleTap(document.querySelector('.layer:not(.covered) > .screen')!)
  }
})

function rememberTap({ target, clientX: x, clientY: y, pointerType }: PointerEvent) {
  const element = target as Element
  if (pointerType !== 'touch' || element.matches('.shield')) return
  if (element.closest('[aria-label="返回"]')) return // users go back several screens in a row
  lastTap = { x, y, time: performance.now(), screen: top.value }
  // While the user waits for a response, the tapped button stays observed: its sheet slides away later than the overlay.
  if (!element.closest('.wait')) tappedObserver.disconnect()
  tappedObserver.observe(element.closest('button, a, label, [role], .van-cell, .card') ?? element)
}
addEventListener('pointerup', rememberTap, true) // a click doesn't say on all phones that it was a touch
