import type { Page } from 'playwright-core'

/** Without a name, a screen reader would only announce the role of these elements. */
const NAMED =
  'button|checkbox|combobox|dialog|img|link|listbox|menuitem|option|progressbar|radio|radiogroup|searchbox|slider|spinbutton|switch|tab|textbox'
const NAMELESS = new RegExp(`^\\s*- '?(${NAMED})\\b(?! ")`)
const HEADING = /^\s*- '?heading .*\[level=(\d)\]/

/** Runs in the page. Finds further mistakes for screen readers, such as broken references between elements. */
const FIND_BROKEN = `(() => {
  const tell = (fault, element) => fault + ': ' + element.cloneNode().outerHTML
  const all = (selector) => [...document.querySelectorAll(selector)]
  const ids = all('[id]').map(({ id }) => id)
  const pointers = ['aria-labelledby', 'aria-describedby', 'aria-errormessage', 'aria-activedescendant', 'for']
  const leadNowhere = (element) =>
    pointers.some((name) => element.getAttribute(name)?.split(' ').some((id) => id && !ids.includes(id)))
  const isShown = (element) => element.checkVisibility({ visibilityProperty: true })
  return [
    ...(document.documentElement.lang ? [] : ['the page has no language']),
    ...ids.filter((id, at) => ids.indexOf(id) < at).map((id) => 'twice the id ' + id),
    ...all(pointers.map((name) => '[' + name + ']').join()).filter(leadNowhere).map((one) => tell('points to nothing', one)),
    ...all('table').filter((table) => isShown(table) && !table.querySelector('th, [role=rowheader]')).map((one) => tell('no head', one)),
    ...all('img:not([alt]), video:not([aria-label], [aria-hidden]), iframe:not([title])').map((one) => tell('nameless', one)),
    ...all(':is(a, button) :is(a, button, input)').map((one) => tell('within another control', one)),
  ]
})()`

/** The page must have exactly one title, at level 1, and the headings below it must not skip a level. */
function findStrayHeadings(lines: readonly string[]): string[] {
  const headings = lines.flatMap((line) => {
    const [, level] = HEADING.exec(line) ?? []
    return level ? [{ line: line.trim(), level: Number(level) }] : []
  })
  const titles = headings.filter(({ level }) => level === 1)
  const deeper = headings.filter(({ level }, at) => level > (headings[at - 1]?.level ?? 1) + 1)
  return [
    ...(titles.length === 1 ? [] : [`${titles.length} titles of the page`]),
    ...deeper.map(({ line }) => `skips a level: ${line}`),
  ]
}

/** Screen readers ignore inert elements, but Playwright's snapshot includes them. */
const hideInert = (isHidden: boolean) => `
  for (const element of document.querySelectorAll('[inert]')) element.ariaHidden = ${isHidden || null}`

async function readLines(page: Page): Promise<string[]> {
  await page.evaluate(hideInert(true))
  const tree = await page.locator('body').ariaSnapshot()
  await page.evaluate(hideInert(false))
  return tree.split('\n')
}

const findNamelessIn = (lines: readonly string[]): string[] =>
  lines.filter((line) => NAMELESS.test(line)).map((line) => `without a name: ${line.trim()}`)

export const findNameless = async (page: Page) => findNamelessIn(await readLines(page))

/** Everything on the page that a screen reader would not announce, or announce without a name or in the wrong order. */
export async function findUnspoken(page: Page): Promise<string[]> {
  const lines = await readLines(page)
  const broken = await page.evaluate<string[]>(FIND_BROKEN)
  return [...findNamelessIn(lines), ...findStrayHeadings(lines), ...broken]
}
