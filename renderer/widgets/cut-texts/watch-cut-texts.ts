import { hasTooltip } from '../../foundation/overlay/overlay.ts'

/** How far above the hovered element the box that cuts its text may be. */
const MOST_LEVELS = 4

const CONTROLS = 'button, input, textarea, select'

/**
 * Gives every text of the page that ends in an ellipsis the given tooltip, which shows the whole text. Each text is
 * measured only when the pointer enters it: that costs nothing before, and is right at any size. Returns a function
 * that stops this.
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

  // On the window, to run before the tooltips look for an anchor: those listen on the document.
  window.addEventListener('mouseover', bind, { capture: true, passive: true, signal: controller.signal })
  return () => controller.abort()
}

/** Null when the text is not cut, or when there already is another tooltip, such as why a button is disabled. */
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
