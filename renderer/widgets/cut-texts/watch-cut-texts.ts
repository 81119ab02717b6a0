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

/** Null also for a text that brings a hint of its own. */
function findCutText(target: HTMLElement, bound: WeakSet<Element>): HTMLElement | null {
  let element: HTMLElement | null = target
  for (let level = 0; element && level < MOST_LEVELS; level += 1, element = element.parentElement) {
    const hasOwnHint = element.title || (element.dataset.for !== undefined && !bound.has(element))
    if (hasOwnHint) return null
    if (isCut(element)) return element.querySelector(CONTROLS) ? null : element
  }
  return null
}

const isCut = (element: HTMLElement): boolean =>
  element.scrollWidth > element.clientWidth && getComputedStyle(element).textOverflow === 'ellipsis'
