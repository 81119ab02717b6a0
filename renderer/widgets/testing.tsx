/** What a member does to widgets, and how a test finds them: by what they are and what they are called. */
import { act } from '../foundation/testing/render.tsx'

export { act, render } from '../foundation/testing/render.tsx'

const likeReal = { bubbles: true, cancelable: true, composed: true }

const send = (element: Element, event: Event) => act(() => void element.dispatchEvent(event))

export const click = (element: Element): void => send(element, new MouseEvent('click', likeReal))
export const hover = (element: Element): void => send(element, new MouseEvent('mouseover', likeReal))

export function press(element: Element, key: string, options: KeyboardEventInit = {}): void {
  send(element, new KeyboardEvent('keydown', { ...likeReal, key, ...options }))
  send(element, new KeyboardEvent('keyup', { ...likeReal, key, ...options }))
}

/** Replaces the whole text of a field, as one edit. */
export function type(field: Element, text: string): void {
  const { prototype } = field instanceof HTMLTextAreaElement ? HTMLTextAreaElement : HTMLInputElement
  // React overlooks a text that was set through the field itself.
  Object.getOwnPropertyDescriptor(prototype, 'value')?.set?.call(field, text)
  send(field, new InputEvent('input', likeReal))
}

export function findAll(selector: string, name?: string): HTMLElement[] {
  const elements = [...document.querySelectorAll<HTMLElement>(selector)]
  return name === undefined ? elements : elements.filter((element) => nameOf(element) === name)
}

/** Fails when there is none. */
export function find(selector: string, name?: string): HTMLElement {
  const [element] = findAll(selector, name)
  if (element) return element
  throw new Error(`There is no ${selector} ${name ?? ''} in ${document.body.innerHTML}`)
}

function nameOf(element: Element): string | null {
  const label = document.getElementById(element.getAttribute('aria-labelledby') ?? '')?.textContent
  return element.getAttribute('aria-label') ?? label ?? (element.textContent || element.getAttribute('title'))
}

/** Nothing is laid out in these tests, so an element has to be told that it shows less than it holds. */
export function pretendCut(element: Element, isCut = true): void {
  Object.defineProperties(element, {
    scrollWidth: { configurable: true, value: isCut ? 200 : 100 },
    clientWidth: { configurable: true, value: 100 },
  })
}

/** The names under which the element's classes stand in their sheets. */
export const looksOf = (element: Element): string[] =>
  [...element.classList].map((name) => name.replace(/^_(.+)_\w+$/, '$1'))
