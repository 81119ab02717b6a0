import type { Locator, Page, Request } from 'playwright-core'

import type { Studio } from '../../studio/studio.ts'

/** Runs in the page. Resolves when nothing has changed for a while. */
export const untilQuiet = (quietMs: number) => `new Promise((resolve) => {
  const end = () => {
    observer.disconnect()
    // Runs after the page's other tasks. An idle callback would not do, since some pages never count as idle.
    scheduler.postTask(resolve, { priority: 'background' })
  }
  let timer = setTimeout(end, ${quietMs})
  const observer = new MutationObserver(() => {
    clearTimeout(timer)
    timer = setTimeout(end, ${quietMs})
  })
  observer.observe(document, { subtree: true, childList: true, characterData: true })
})`

/** The open requests of each page, including those for its own files. */
const openRequests = new WeakMap<Page, Set<Request>>()

function openRequestsOf(page: Page): Set<Request> {
  const known = openRequests.get(page)
  if (known) return known
  const open = new Set<Request>()
  openRequests.set(page, open)
  page.on('request', (request) => open.add(request))
  for (const end of ['requestfinished', 'requestfailed'] as const)
    page.on(end as 'requestfinished', (request) => open.delete(request))
  // A page that is closed or reloaded does not report the end of its requests.
  page.on('domcontentloaded', () => open.clear())
  return open
}

const PATIENCE_MS = 10_000

/**
 * Resolves when the page has received and rendered all its data. Stops waiting after a while, because some pages never
 * stop sending requests.
 */
export async function untilSettled(
  page: Page,
  { requests }: Pick<Studio, 'requests'>,
  { quietMs = 400 } = {},
): Promise<void> {
  const endsAt = performance.now() + PATIENCE_MS
  const open = openRequestsOf(page)
  do {
    const asked = requests.length
    await page.evaluate(untilQuiet(quietMs))
    const isDone = asked === requests.length && requests.every(({ status }) => status !== undefined)
    if (isDone && open.size === 0) return
  } while (performance.now() < endsAt)
}

/** Resolves when all requests of the page were answered. */
export async function untilAnswered(page: Page): Promise<void> {
  const open = openRequestsOf(page)
  const endsAt = performance.now() + PATIENCE_MS
  do await page.evaluate(untilQuiet(0))
  while (open.size > 0 && performance.now() < endsAt)
}

const either = (elements: readonly Locator[]): Locator => elements.reduce((one, other) => one.or(other))

/** The innermost open dialog or menu. */
const OVER_ALL = ':is([role=dialog], .menuPanel:popover-open)'

const PRESSED = [
  'button',
  'link',
  'tab',
  'menuitem',
  'menuitemradio',
  'radio',
  'checkbox',
  'switch',
  'combobox',
  'option',
] as const

/**
 * Returns the first control with this name. "Sound booth: Actions" finds the first "Actions" in the table row, list
 * item or card that contains "Sound booth".
 */
async function findFirst(page: Page, wanted: string | RegExp): Promise<Locator> {
  const [name = '', row] = typeof wanted === 'string' ? wanted.split(': ').toReversed() : [wanted]
  const opened = page.locator(OVER_ALL).last()
  const whole = (await opened.count()) > 0 ? opened : page
  const places = ['row', 'article', 'listitem'] as const
  const place = row ? either(places.map((role) => whole.getByRole(role).filter({ hasText: row }))) : whole
  return either(PRESSED.map((role) => place.getByRole(role, { name }))).first()
}

export const pressFirst = async (page: Page, wanted: string | RegExp) =>
  (await findFirst(page, wanted)).click()

/** The same as `pressFirst`, but with the keyboard. */
export async function enterFirst(page: Page, wanted: string | RegExp): Promise<void> {
  const control = await findFirst(page, wanted)
  // Waits until the control is enabled, without clicking it.
  await control.click({ trial: true })
  await control.press('Enter')
}

/** Runs in the page. Finds the router in React's own data, because the address bar does not follow it. */
const FIND_ROUTER = `(() => {
  const root = document.getElementById('root')
  // The container itself may still refer to the previous tree.
  const fibers = [root[Object.keys(root).find((key) => key.startsWith('__reactContainer'))].stateNode.current]
  for (const { memoizedProps, sibling, child } of fibers) {
    if (memoizedProps?.navigator?.push) return memoizedProps
    fibers.push(...[sibling, child].filter(Boolean))
  }
})()`

/** Runs in the page. Afterwards `goTo` can open another page like a link does. */
export const canGo = `window.go = (address) => ${FIND_ROUTER}.navigator.push(address)`

/** The path of the current page, without the query. */
export const readAddress = (page: Page) => page.evaluate<string>(`${FIND_ROUTER}.location.pathname`)

export const goTo = (page: Page, address: string) => page.evaluate(`go(${JSON.stringify(address)})`)
