import { hasTooltip } from '../../foundation/overlay/overlay.ts'

/** How far a text may lie under the box that cuts it. */
const MOST_LEVELS = 4

const CONTROLS = 'button, input, textarea, select'

/**
 * Lets every text of the page that ends in an ellipsis show the whole of it, as an anchor of the given tooltip.
 * It is looked at when the pointer enters it, so texts cost nothing and are right at any size. Returns the stop.
 */
export function watchCutTexts(tooltipId: string): () => void {
  const controller = new AbortController()
  const bound = new WeakSet<Element>()

  function bind({ target }: Event) {
    const text = target instanceof HTMLElement && findCutText(target, bound)
    if (!text) return
    bound.add(text)
    text.dataset.for = tooltipId
    text.dataset.tip = text.textContent
  }

  // Before the tooltips, which listen on the document, look for an anchor
  window.addEventListener('mouseover', bind, { capture: true, passive: true, signal: controller.signal })
  return () => controller.abort()
}

/** Null also where there is another hint, such as why a button is off. */
function findCutText(target: HTMLElement, bound: WeakSet<Element>): HTMLElement | null {
  const levels: HTMLElement[] = []
  for (let element: HTMLElement | null = target; element; element = element.parentElement) {
    if (levels.push(element) === MOST_LEVELS) break
  }
  if (levels.some((element) => element.title || (!bound.has(element) && hasTooltip(element)))) return null
  const text = levels.find(isCut)
  return text && !text.querySelector(CONTROLS) ? text : null
}

const isCut = (element: HTMLElement): boolean =>
  element.scrollWidth > element.clientWidth && getComputedStyle(element).textOverflow === 'ellipsis'
