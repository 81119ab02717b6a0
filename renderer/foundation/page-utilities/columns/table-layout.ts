/**
 * Lays out the header cells of a table with resizable columns. Reading one width after writing another makes the
 * browser lay out the whole table again, so all reads and writes of a table run together, once per frame.
 */
import type { Unsubscribe } from '../../../../shared/core/events.ts'
import { memoize } from '../../../../shared/core/cache.ts'

/** The column's width as set by the table. */
export const DATA_ORIGIN_WIDTH_ATTR = 'data-origin-width'
/** The cell's latest measured width. */
const DATA_DEFAULT_WIDTH_ATTR = 'data-default-width-px'

const FILLER_CLASS = 'emptyTd'
const RESIZED_COLUMN = 'th.resized-th'
const OTHER_COLUMN = 'th:not(.resized-th)'

/** Makes every row end in exactly one filler cell, which takes the space that resized columns leave free. */
export function addEmptyTd(rows: Iterable<HTMLTableRowElement>): void {
  for (const row of rows) {
    if (row.lastElementChild?.classList.contains(FILLER_CLASS)) continue
    const filler = row.querySelector(`:scope > .${FILLER_CLASS}`) ?? document.createElement('td')
    filler.className = FILLER_CLASS
    row.append(filler)
  }
}

/** The smallest width at which the cell still shows its whole title. */
export function measureMinimum(cell: HTMLElement, content: HTMLElement | null): number {
  const contentWidth = content?.getBoundingClientRect().width
  if (!contentWidth) return cell.getBoundingClientRect().width
  const { paddingLeft, paddingRight } = getComputedStyle(cell)
  return contentWidth + Number.parseFloat(paddingLeft) + Number.parseFloat(paddingRight) + 1
}

function restoreWidth(cell: HTMLElement): void {
  const width = cell.getAttribute(DATA_ORIGIN_WIDTH_ATTR) ?? ''
  cell.style.width = /^[\d.]+$/.test(width) ? `${width}px` : width
}

type Work = 'restore' | 'measure' | 'arrange'
type GetContent = () => HTMLElement | null

function makeTableLayout(table: HTMLTableElement) {
  const columns = new Map<HTMLElement, GetContent>()
  const due = new Set<Work>()

  const find = (selector: string) => table.querySelectorAll<HTMLElement>(selector)
  const hasResizedColumn = () => table.querySelector(RESIZED_COLUMN) !== null

  function widenToMinimum(): void {
    const measured = [...columns].map(([cell, getContent]) => ({
      cell,
      width: cell.getBoundingClientRect().width,
      minimum: measureMinimum(cell, getContent()),
    }))
    for (const { cell, width, minimum } of measured) if (minimum > width) cell.style.width = `${minimum}px`
  }

  /** While one column is resized, the others keep their current widths. */
  function arrange(): void {
    const isResized = hasResizedColumn()
    for (const cell of find(OTHER_COLUMN)) {
      const width = cell.getAttribute(DATA_DEFAULT_WIDTH_ATTR)
      if (!isResized) restoreWidth(cell)
      else if (width) cell.style.width = `${width}px`
    }
    if (isResized) return
    table.classList.remove('resized')
    for (const filler of find(`.${FILLER_CLASS}`)) filler.remove()
  }

  function mark(): void {
    if (!hasResizedColumn()) return
    table.classList.add('resized')
    addEmptyTd(table.rows)
  }

  function plan(work: Work): void {
    if (due.size === 0) requestAnimationFrame(run)
    due.add(work)
  }

  function run(): void {
    if (due.has('restore')) find(OTHER_COLUMN).forEach(restoreWidth)
    if (due.has('measure')) widenToMinimum()
    if (due.has('arrange')) arrange()
    due.clear()
    mark()
  }

  const observer = new ResizeObserver((entries) => {
    for (const { target } of entries) {
      target.setAttribute(DATA_DEFAULT_WIDTH_ATTR, String(target.getBoundingClientRect().width))
    }
  })

  function fitWindow(): void {
    plan('restore')
    plan('measure')
  }

  return {
    add(cell: HTMLElement, getContent: GetContent): Unsubscribe {
      if (columns.size === 0) window.addEventListener('resize', fitWindow)
      columns.set(cell, getContent)
      observer.observe(cell)
      plan('measure')
      return () => {
        observer.unobserve(cell)
        columns.delete(cell)
        if (columns.size === 0) window.removeEventListener('resize', fitWindow)
      }
    },
    arrange: () => plan('arrange'),
  }
}

export const layoutOfTable = memoize(makeTableLayout)
