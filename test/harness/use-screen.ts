import type { Locator, Page, Request } from 'playwright-core'

import type { Studio } from '../../studio/studio.ts'

/** Runs in the page: ends once nothing has changed for a while. */
export const untilQuiet = (quietMs: number) => `new Promise((resolve) => {
  const end = () => {
    observer.disconnect()
    // After all that the page still has to do. Some pages are never idle in the eyes of the browser.
    scheduler.postTask(resolve, { priority: 'background' })
  }
  let timer = setTimeout(end, ${quietMs})
  const observer = new MutationObserver(() => {
    clearTimeout(timer)
    timer = setTimeout(end, ${quietMs})
  })
  observer.observe(document, { subtree: true, childList: true, characterData: true })
})`

/** What each page waits for, its own files included. */
const openRequests = new WeakMap<Page, Set<Request>>()

function openRequestsOf(page: Page): Set<Request> {
  const known = openRequests.get(page)
  if (known) return known
  const open = new Set<Request>()
  openRequests.set(page, open)
  page.on('request', (request) => open.add(request))
  for (const end of ['requestfinished', 'requestfailed'] as const)
    page.on(end as 'requestfinished', (request) => open.delete(request))
  // Of what is left behind with the page before, nobody tells.
  page.on('domcontentloaded', () => open.clear())
  return open
}

const PATIENCE_MS = 10_000

/** Ends once the page has what it asked for, and has drawn it. Some pages never stop asking. */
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

/** Ends once nothing that the page has asked for is still on its way. */
export async function untilAnswered(page: Page): Promise<void> {
  const open = openRequestsOf(page)
  const endsAt = performance.now() + PATIENCE_MS
  do await page.evaluate(untilQuiet(0))
  while (open.size > 0 && performance.now() < endsAt)
}

const either = (elements: readonly Locator[]): Locator => elements.reduce((one, other) => one.or(other))

/** Whatever lies over everything else: the innermost open dialog or menu. */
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

/** The first control of that name. "Sound booth: Actions" is the first one in that row of a table or list, or card. */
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

/** The same without a mouse. */
export async function enterFirst(page: Page, wanted: string | RegExp): Promise<void> {
  const control = await findFirst(page, wanted)
  // Waits until it can be pressed.
  await control.click({ trial: true })
  await control.press('Enter')
}

/** Runs in the page, whose router is known to React alone: the address bar keeps what the page has begun with. */
const FIND_ROUTER = `(() => {
  const root = document.getElementById('root')
  // The container itself may know the tree before the last change.
  const fibers = [root[Object.keys(root).find((key) => key.startsWith('__reactContainer'))].stateNode.current]
  for (const { memoizedProps, sibling, child } of fibers) {
    if (memoizedProps?.navigator?.push) return memoizedProps
    fibers.push(...[sibling, child].filter(Boolean))
  }
})()`

/** Runs in the page. After that, `goTo` leads there as a link does. */
export const canGo = `window.go = (address) => ${FIND_ROUTER}.navigator.push(address)`

/** Where the page is now, without its query. */
export const readAddress = (page: Page) => page.evaluate<string>(`${FIND_ROUTER}.location.pathname`)

export const goTo = (page: Page, address: string) => page.evaluate(`go(${JSON.stringify(address)})`)
