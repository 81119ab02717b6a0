import type { Page } from 'playwright-core'

interface Visit {
  /** A media player. Its inner controls belong to the browser, so the focus seems to stay on the player. */
  isPlayer: boolean
  /** The control is not covered by a sticky header or another element. */
  isInSight: boolean
  isRinged: boolean
  /** The browser lets the keyboard scroll a box that contains no controls. */
  isScroller: boolean
}

/**
 * Runs in the page after each Tab. Describes the focused control. Returns "known" if it already had the focus on the
 * previous lap, "round" if it already had it on this lap, and "end" at the end of the page.
 */
const VISIT = `(() => {
  const control = document.activeElement
  const isPlayer = control.matches('video, audio')
  if (control === document.body) return 'end'
  const lap = String(window.lap)
  const before = control.dataset.visited
  control.dataset.visited = lap
  if (before !== undefined && !isPlayer) return before === lap ? 'round' : 'known'
  // A dialog without any controls gets the focus itself.
  const isDialog = control.matches('[role=dialog]')
  const { x, y, width, height } = control.getBoundingClientRect()
  // Tests only the beginning, because the rest of a long name may be cut off.
  const shown = document.elementFromPoint(x + Math.min(width, 20) / 2, y + Math.min(height, 20) / 2)
  const isInSight = isDialog ||
    // The label may be visible in place of the input.
    control.labels?.length > 0 || control.contains(shown) || shown?.contains(control) ||
    // Inactive elements ignore the pointer, such as the cards of a channel that the member has not joined.
    getComputedStyle(control).pointerEvents === 'none' ||
    // The member can close a dialog or panel that covers the control.
    shown?.closest('[role=dialog], [role=complementary], aside') != null
  const isScroller = !control.matches('[tabindex], a, button, input, select, textarea, iframe, [contenteditable]')
  const isRinged = (element) => {
    const { outlineStyle, boxShadow } = getComputedStyle(element)
    return outlineStyle !== 'none' || boxShadow.includes('0px 0px 0px 2px inset')
  }
  const places = [control, control.nextElementSibling].filter(Boolean)
  for (let around = control.parentElement; around; around = around.parentElement) places.push(around)
  return { isPlayer, isScroller, isInSight, isRinged: isDialog || places.some(isRinged) }
})()`

/**
 * Runs in the page. After the end of the page, the browser may still move the focus to the first control, so this
 * waits a moment.
 */
const GO_TO_TOP = `new Promise((resolve) => setTimeout(resolve, 100)).then(() => {
  window.lap += 1
  document.body.tabIndex = -1
  document.body.focus()
})`

/** Runs in the page. Deletes the marks of the previous screen, because some of its elements may still be there. */
const BEGIN = `{
  window.lap = 0
  window.thereFromTheStart = new WeakSet(document.querySelectorAll('*'))
  for (const one of document.querySelectorAll('[data-visited]')) delete one.dataset.visited
}`

/**
 * Runs in the page. Finds elements that react to the pointer but were not reached with the keyboard. Ignores new
 * elements, such as a message that has appeared after the focus had passed its place.
 */
const FIND_UNREACHED = `(() => {
  const isShown = { visibilityProperty: true, opacityProperty: true }
  const canPress = (element) => getComputedStyle(element).cursor === 'pointer'
  const reached = [...document.querySelectorAll('[data-visited]')]
  const nameOf = (one) => one.getAttribute('aria-labelledby')
  const isReached = (element) => {
    const control = element.closest('label')?.control
    return reached.some((one) => element.contains(one) || one === control || (element.id && nameOf(one) === element.id))
  }
  // In a group, Tab reaches only one element, and the arrow keys reach the others.
  const others = '[tabindex="-1"], [role=option], :disabled, [aria-disabled=true], [inert], [inert] *'
  const dialogs = [...document.querySelectorAll('[role=dialog]')]
  const place = document.activeElement.closest('[role=dialog]') ?? dialogs.at(-1) ?? document.body
  return [...place.querySelectorAll('*')]
    .filter((element) => canPress(element) && !canPress(element.parentElement) && element.checkVisibility(isShown))
    .filter((element) => window.thereFromTheStart.has(element) && !element.matches(others) && !isReached(element))
    .map((element) => 'out of reach: ' + element.cloneNode().outerHTML + element.textContent)
})()`

/** A role, followed by a name. The quote must follow directly, since a text may also contain quotes. */
const NAMED = /^- '?\w+ "/

/**
 * Presses Tab from the first control to the last. Reports controls that have no name, are covered or do not show the
 * focus, and elements that only a pointer can press.
 */
export async function tabThrough(page: Page): Promise<{ count: number; faults: string[] }> {
  const faults: string[] = []
  await page.evaluate(BEGIN)
  // In an open dialog or menu, the focus starts there, and reaches the rest of the page on a second lap.
  const isInside =
    (await page.locator(':is([role=dialog], .menuPanel:popover-open, .dropdownField.isOpen)').count()) > 0
  if (!isInside) await page.evaluate(GO_TO_TOP)
  let isLastLap = !isInside
  for (let count = 0; ;) {
    await page.keyboard.press('Tab')
    const visit = await page.evaluate<Visit | 'known' | 'round' | 'end'>(VISIT)
    if (visit === 'known') continue
    if (visit === 'end' && !isLastLap) {
      isLastLap = true
      await page.evaluate(GO_TO_TOP)
      continue
    }
    if (visit === 'round' || visit === 'end') {
      return { count, faults: [...faults, ...(await page.evaluate<string[]>(FIND_UNREACHED))] }
    }
    count += 1
    if (visit.isPlayer) continue
    const [description = ''] = (await page.locator(':focus').ariaSnapshot()).split('\n')
    if (!visit.isScroller && !NAMED.test(description)) faults.push(`without a name: ${description}`)
    if (!visit.isInSight) faults.push(`out of sight: ${description}`)
    if (!visit.isRinged) faults.push(`without a ring: ${description}`)
  }
}

/** For pages of the gallery with many open dialogs. Tests each dialog separately, and then the page below them. */
export async function tabThroughEach(page: Page): Promise<{ count: number; faults: string[] }> {
  const parts: Awaited<ReturnType<typeof tabThrough>>[] = []
  const dialogs = page.getByRole('dialog')
  while ((await dialogs.count()) > 0) {
    await dialogs.last().focus()
    parts.push(await tabThrough(page))
    await dialogs.last().evaluate((dialog) => dialog.remove())
  }
  parts.push(await tabThrough(page))
  return {
    count: parts.reduce((sum, { count }) => sum + count, 0),
    faults: parts.flatMap(({ faults }) => faults),
  }
}
