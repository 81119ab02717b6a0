import type { Page } from 'playwright-core'

interface Visit {
  /** A player has controls of its own, which are the browser's: the focus seems to stay where it was. */
  isPlayer: boolean
  /** Not covered by a head that stays in its place, or by a neighbour. */
  isInSight: boolean
  isRinged: boolean
  /** What has nothing else to reach, the browser lets the keyboard scroll. */
  isScroller: boolean
}

/**
 * Runs in the page after each Tab. Tells how the control looks, "known" for one that had the focus on the lap before,
 * "round" for one that had it on this lap, and "end" where the page ends.
 */
const VISIT = `(() => {
  const control = document.activeElement
  const isPlayer = control.matches('video, audio')
  if (control === document.body) return 'end'
  const lap = String(window.lap)
  const before = control.dataset.visited
  control.dataset.visited = lap
  if (before !== undefined && !isPlayer) return before === lap ? 'round' : 'known'
  // One without any control keeps the focus itself.
  const isDialog = control.matches('[role=dialog]')
  const { x, y, width, height } = control.getBoundingClientRect()
  // Its beginning: the rest of a long name may be cut off.
  const shown = document.elementFromPoint(x + Math.min(width, 20) / 2, y + Math.min(height, 20) / 2)
  const isInSight = isDialog ||
    // An input may be drawn by its label.
    control.labels?.length > 0 || control.contains(shown) || shown?.contains(control) ||
    // The pointer goes through what rests, such as the cards of a channel that the member has not joined.
    getComputedStyle(control).pointerEvents === 'none' ||
    // What the member has opened over the page, they can close.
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

/** Runs in the page. At its end, the browser may hand the focus back to the first control, but not at once. */
const GO_TO_TOP = `new Promise((resolve) => setTimeout(resolve, 100)).then(() => {
  window.lap += 1
  document.body.tabIndex = -1
  document.body.focus()
})`

/** Runs in the page. What stays from one screen to the next has been visited before. */
const BEGIN = `{
  window.lap = 0
  window.thereFromTheStart = new WeakSet(document.querySelectorAll('*'))
  for (const one of document.querySelectorAll('[data-visited]')) delete one.dataset.visited
}`

/**
 * Runs in the page: what the pointer can press, and the keyboard has not come to. A message that has come meanwhile may
 * stand where the keyboard has been already.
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
  // One of a group is in the order of Tab, and the arrow keys lead to the others.
  const others = '[tabindex="-1"], [role=option], :disabled, [aria-disabled=true], [inert], [inert] *'
  const dialogs = [...document.querySelectorAll('[role=dialog]')]
  const place = document.activeElement.closest('[role=dialog]') ?? dialogs.at(-1) ?? document.body
  return [...place.querySelectorAll('*')]
    .filter((element) => canPress(element) && !canPress(element.parentElement) && element.checkVisibility(isShown))
    .filter((element) => window.thereFromTheStart.has(element) && !element.matches(others) && !isReached(element))
    .map((element) => 'out of reach: ' + element.cloneNode().outerHTML + element.textContent)
})()`

/** The role, and then the name. A text may have quotes, too. */
const NAMED = /^- '?\w+ "/

/**
 * Presses Tab from the first control to the last, and lists those that are nameless, covered or look as at rest, and
 * what only a pointer can press.
 */
export async function tabThrough(page: Page): Promise<{ count: number; faults: string[] }> {
  const faults: string[] = []
  await page.evaluate(BEGIN)
  // Whoever is in a dialog or a menu begins there, and comes to the rest of the page on a second lap.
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

/** For pages of the gallery, where many dialogs are open: each by itself, and then all that lies below them. */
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
