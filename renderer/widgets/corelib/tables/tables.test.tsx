/*
 * Checks the table widgets through what a member sees and does: rendered text, class names,
 * enabled buttons and the arguments that callbacks receive. Most tests render a widget, act on it
 * with the shared helpers and compare the result with a literal, often with one row of cases per
 * state. Several tests render again with other props and count the calls of one mock across all
 * clicks, so the order of their steps matters. The last test calls the functions that read pages
 * and offsets from an address directly, without rendering.
 */
import { MemoryRouter } from 'react-router'
import { afterEach, expect, test, vi } from 'vitest'

import { DropdownMenu } from '../../app/menus/dropdown-menu.tsx'
import { ResizableHeaderColumn } from '../../app/records/resizable-header-column.tsx'
import { act, click, find, findAll, hover, render, type } from '../../testing.tsx'
import { PaginationNumber } from './pagination-number.tsx'
import { Pagination, PaginationNoTotalData } from './pagination.tsx'
import { countOffset, doResetUrlPage, getCurrentPage, getOffset, getPageFromUrl } from './page-query.ts'
import { ScrollTable } from './scroll-table.tsx'
import { SortTableHeader } from './sort-table-header.tsx'
import { TableCell, TableHeader } from './table-cells.tsx'
import { TableControlHookContext, useTableControl } from './table-control.ts'
import { Tag } from '../texts/tag.tsx'
import { TanstackTable } from './tanstack-table.tsx'

// Storage outlives a rendered tree, so a value kept by one test would otherwise reach the next.
afterEach(() => localStorage.clear())

// Each case lists the address, the header's key, the icon's direction and the order after a click.
// `sortBy=a` has no direction and counts as unsorted: the icon points down, yet the click asks for
// descending. An unknown direction such as `upwards` still counts as sorted and is treated like
// descending, so the click asks for ascending.
test.each([
  ['', 'a', 'down', 'a:desc'],
  ['?sortBy=a', 'a', 'down', 'a:desc'],
  ['?sortBy=hitch_count:desc&page=4', 'hitch_count', 'down', 'hitch_count:asc'],
  ['?sortBy=hitch_count:asc', 'hitch_count', 'up', 'hitch_count:desc'],
  ['?sortBy=hitch_count:upwards', 'hitch_count', 'down', 'hitch_count:asc'],
  ['?sortBy=hitch_count:asc', 'duration', 'down', 'duration:desc'],
])('at "%s", the header of "%s" points %s, and a click sorts by "%s"', (search, sortKey, direction, next) => {
  const onClick = vi.fn()
  // The extra props come last so that a rerender can switch on one state. The mock does not
  // navigate, so the address stays the same throughout.
  const page = (props: object) => (
    <MemoryRouter initialEntries={[`/${search}`]}>
      <SortTableHeader sortKey={sortKey} onClick={onClick} {...props}>
        Title
      </SortTableHeader>
    </MemoryRouter>
  )
  const { rerender } = render(page({}))
  expect(find('.sortIcon').classList.contains(direction)).toBe(true)
  click(find('button'))
  const query = onClick.mock.calls[0]![0] as URLSearchParams
  expect(query.get('sortBy')).toBe(next)
  // The header replaces only `sortBy`. Page 4 stays in the query, and going back to the first page
  // is left to the caller.
  expect(query.get('page')).toBe(new URLSearchParams(search).get('page'))
  // The two states stop a click in different ways: loading removes the handler from a button that
  // stays enabled, while disabled blocks the button itself.
  for (const state of [{ isLoading: true }, { disabled: true }]) {
    rerender(page(state))
    click(find('button'))
  }
  // Counts all three clicks, of which only the first may get through.
  expect(onClick).toHaveBeenCalledOnce()
})

const head = () => (
  <tr>
    <th>Name</th>
  </tr>
)
const rows = () => (
  <tr>
    <td>Comet</td>
  </tr>
)

// The text is that of the head and the body joined without a space. `isFetching` beside `props` is
// the expectation, not the prop: the sign of a reload appears only over rows that are already
// there. While loading or empty, the table does not show it, even though the prop is set.
test.each([
  { case: 'ready', props: {}, text: 'NameComet' },
  { case: 'loading', props: { isLoading: true, isFetching: true }, text: 'NameLoading data...' },
  { case: 'reloading', props: { isFetching: true }, text: 'NameComet', isFetching: true },
  { case: 'empty', props: { isTableDataExist: false, isFetching: true }, text: 'NameNo data' },
  {
    case: 'empty, with its own text,',
    props: { isTableDataExist: false, noDataText: 'Nothing', noDataButton: ' Add' },
    text: 'NameNothing Add',
  },
  { case: 'unable to load', props: { isTableDataExist: false, errorMessage: 'Broken' }, text: 'NameBroken' },
])('a table that is $case shows the right content', ({ props, text, isFetching = false }) => {
  const { container } = render(<ScrollTable tableHead={head} tableContent={rows} {...props} />)
  expect(container.textContent).toBe(text)
  expect(findAll('.tableFetching')).toHaveLength(isFetching ? 1 : 0)
})

/**
 * Three cells cover the combinations: a header that can be hovered, a sorted cell of the same
 * column, and a filtered cell of another column, which the highlight must not reach.
 */
function Highlighted() {
  const control = useTableControl()
  const config = { columnStylingTag: 'users' }
  return (
    <TableControlHookContext value={control}>
      <table>
        <tbody>
          <tr>
            <TableHeader
              tableControlConfig={config}
              onMouseOver={() => control.addColumnStyle('users', 'highlight')}
              onMouseOut={() => control.removeColumnStyle('users', 'highlight')}
            />
            <TableCell tableControlConfig={{ ...config, isSortActive: true }} />
            <TableCell tableControlConfig={{ columnStylingTag: 'events', isFilterActive: true }} />
          </tr>
        </tbody>
      </table>
    </TableControlHookContext>
  )
}

test('a click anywhere on a row opens it, except on its other controls', () => {
  // Listens on the link, so a call proves that a click elsewhere in the row was passed on to it.
  const opened = vi.fn()
  render(
    <div role="tabpanel">
      <ScrollTable
        tableHead={head}
        tableContent={() => (
          <tr>
            <td>
              <a href="#comet" onClick={opened}>
                Comet
              </a>
            </td>
            <td id="author">Ada</td>
            <td>
              <DropdownMenu items={<p>More</p>} />
            </td>
          </tr>
        )}
      />
    </div>,
  )
  // The menu's button and the entry in its menu have their own purpose, so neither click may open
  // the row.
  click(find('button'))
  click(find('p'))
  // Members who select text want to copy it.
  getSelection()?.selectAllChildren(find('#author'))
  click(find('#author'))
  getSelection()?.removeAllRanges()
  expect(opened).not.toHaveBeenCalled()
  // The same click on the same cell as before; only the selection is gone, so that alone made the
  // difference.
  click(find('#author'))
  expect(opened).toHaveBeenCalledOnce()
})

test('a column shares its styles with its header', () => {
  render(<Highlighted />)
  // Read again on each call, in document order: the header, the cell of its column, then the cell
  // of `events`.
  const classes = () => findAll('th, td').map(({ className }) => className)
  expect(classes()).toEqual(['', 'sort', 'filter'])
  hover(find('th'))
  // The shared styles come before the cell's own, as in useColumnLook, hence `highlight sort` and
  // not the reverse.
  expect(classes()).toEqual(['highlight', 'highlight sort', 'filter'])
  // The event has to bubble because React listens at the root of the tree. `act` applies the state
  // change before the classes are read.
  act(() => void find('th').dispatchEvent(new MouseEvent('mouseout', { bubbles: true })))
  expect(classes()).toEqual(['', 'sort', 'filter'])
})

const columns = [
  { id: 'name', header: 'Name', accessorFn: ({ name }: { name: string }) => name },
  { id: 'more', header: () => <i>More</i>, cell: () => <button type="button">Open</button> },
]

// The data always contains a row, so it is the flags alone that hide it. With an error message,
// the text contains neither the message nor `No data`.
test.each([
  [{}, 'NameMoreCometOpen'],
  [{ isLoading: true }, 'NameMore'],
  [{ isTableDataExist: false }, 'NameMoreNo data'],
  [{ isTableDataExist: false, errorMessage: 'Broken' }, 'NameMore'],
])('a table from column definitions with %o shows %j', (props, text) => {
  const { container } = render(<TanstackTable data={[{ name: 'Comet' }]} columns={columns} {...props} />)
  expect(container.textContent).toBe(text)
})

test('a tag without a value shows its label, and one with an action is a button', () => {
  const onClick = vi.fn()
  const { container, rerender } = render(<Tag label="Resolved" clickData="Crash:Tag" />)
  // A single child means that no empty element is left in the place of the value.
  expect(container.firstElementChild?.children).toHaveLength(1)
  expect(find('[data-analytic-click-data="Crash:Tag"]').textContent).toBe('Resolved')
  rerender(<Tag label="Ticket" value="Create" onClick={onClick} />)
  click(find('button', 'Create'))
  expect(onClick).toHaveBeenCalledOnce()
})

test('a dragged column keeps its last valid width until the pointer is back', () => {
  render(
    <table>
      <thead>
        <tr>
          <ResizableHeaderColumn width={40}>Name</ResizableHeaderColumn>
        </tr>
      </thead>
    </table>,
  )
  // Moves go to the document by default, since a drag continues when the pointer leaves the
  // header.
  const mouse = (type_: string, clientX: number, target: EventTarget = document) =>
    act(() => void target.dispatchEvent(new MouseEvent(type_, { bubbles: true, clientX })))
  // A move before the press must not count. If the drag began here at 80, the later widths would
  // all be shifted.
  mouse('mousemove', 80)
  mouse('mousedown', 100, find('th > span'))
  // The expected widths correspond to 1% for every 8 pixels from the press at 100. At 180 that is
  // 40 + 80 / 8 = 50%, and at 260 it is 60%. At 268 it would be 61%, which is refused, so 60%
  // stays. At 140 it is 45%, still measured from the press and not from the last move. At -150 it
  // would be 8.75%, which is refused as well.
  const widths = [180, 260, 268, 140, -150].map((clientX) => {
    mouse('mousemove', clientX)
    return find('th').style.width
  })
  expect(widths).toEqual(['50%', '60%', '60%', '45%', '45%'])
  mouse('mouseup', 0)
  // If the drag were still active, the pointer at 100 would bring back 40%.
  mouse('mousemove', 100)
  expect(find('th').style.width).toBe('45%')
})

/**
 * Names each enabled button by the first word of its title, so `Last page` becomes `Last`.
 */
const enabled = () => findAll('button:not(:disabled)').map(({ title }) => title.split(' ')[0])

// At 20 per page, 45 entries make three pages, so page 3 is the end. With 40 entries there are
// only two; page 3 then lies past the end, and the way back must stay open. Without a total the
// end is unknown, so page 9 can still go forward.
test.each([
  { props: { currentPage: 3, limitPerPage: 20, totalData: 45 }, buttons: ['First', 'Previous'] },
  { props: { currentPage: 1, limitPerPage: 20, totalData: 45 }, buttons: ['Next', 'Last'] },
  { props: { currentPage: 3, limitPerPage: 20, totalData: 40 }, buttons: ['First', 'Previous'] },
  { props: { currentPage: 1, limitPerPage: 20, totalData: 0 }, buttons: [] },
  { props: { currentPage: 9 }, buttons: ['Previous', 'Next'] },
  { props: { currentPage: 9, pagination: { next: '' } }, buttons: ['Previous'] },
  { props: { currentPage: 2, isPaginationDisabled: true }, buttons: [] },
])('with $props, the enabled buttons are $buttons', ({ props, buttons }) => {
  render(<Pagination changePage={() => {}} {...props} />)
  expect(enabled()).toEqual(buttons)
  // The first and last buttons exist only if a total is given. The check is for the presence of
  // the prop, so a total of 0 still means four buttons.
  expect(findAll('button')).toHaveLength('totalData' in props ? 4 : 2)
})

test('the buttons open the first, previous, next and last page', () => {
  const changePage = vi.fn()
  const { container } = render(
    <Pagination currentPage={2} changePage={changePage} limitPerPage={20} totalData={191} time="0.3 s" />,
  )
  expect(container.textContent).toBe('Page 2About 191 results (0.3 s)')
  findAll('button').forEach(click)
  // From page 2, both first and previous lead to 1. The last page is 191 / 20 = 9.55, rounded up
  // to 10.
  expect(changePage.mock.calls).toEqual([[1], [1], [3], [10]])
})

test('without a total, only pages with a link can be opened', () => {
  const onChangePage = vi.fn()
  const paging = { first: '/x', previous: '/x', next: '', last: '/x?offset=100&limit=20' }
  const page = (props: object) => (
    <PaginationNoTotalData
      currentPage={2}
      onChangePage={onChangePage}
      isHideFirstLastButton={false}
      {...props}
    />
  )
  const { rerender } = render(page({ paging }))
  expect(enabled()).toEqual(['First', 'Previous', 'Last'])
  click(find('button[title="Last page"]'))
  // The page comes from the link itself: 100 / 20 + 1 = 6.
  expect(onChangePage).toHaveBeenCalledExactlyOnceWith(6)
  // Without a limit the link does not tell the page, so the click must not add a second call.
  rerender(page({ paging: { ...paging, last: '/x?offset=100' } }))
  click(find('button[title="Last page"]'))
  expect(onChangePage).toHaveBeenCalledOnce()
  for (const props of [{ paging, isLoading: true }, {}]) {
    rerender(page(props))
    expect(enabled()).toEqual([])
  }
  // On page 1, the previous button stays disabled even though `paging` has a link for it.
  rerender(page({ paging, currentPage: 1, isHideFirstLastButton: true }))
  expect([enabled(), findAll('button').length]).toEqual([[], 2])
})

test('numbered pages show the neighbours of the current page, and any page can be typed', () => {
  const changePage = vi.fn()
  const page = (currentPage: number) => (
    <PaginationNumber currentPage={currentPage} totalPage={10} changePage={changePage} />
  )
  const labels = () => findAll('button').map(({ textContent }) => textContent)
  const { rerender } = render(page(5))
  // Two neighbours appear on each side of page 5, with a gap button towards either end. On page 1
  // nothing comes before, so only the gap after 3 remains.
  expect(labels()).toEqual(['', '...', '3', '4', '5', '6', '7', '...', '', 'GO'])
  rerender(page(1))
  expect(labels()).toEqual(['', '1', '2', '3', '...', '', 'GO'])

  const [field, go] = [find('input') as HTMLInputElement, find('button', 'GO') as HTMLButtonElement]
  expect(go.disabled).toBe(true)
  type(field, '10')
  // Page 11 is beyond the total of 10, so the field refuses it and keeps the last valid entry.
  type(field, '11')
  expect(field.value).toBe('10')
  click(go)
  expect(changePage).toHaveBeenCalledExactlyOnceWith(10)
  // The field may be cleared, but then there is no page to go to.
  type(field, '')
  expect(go.disabled).toBe(true)
})

test('the current page is read from the address', () => {
  // The question mark is optional, and a page of 0 or one that is not a number falls back to 1.
  expect(['?page=3', 'page=3', '?page=0', '?page=abc', ''].map(getPageFromUrl)).toEqual([3, 3, 1, 1, 1])
  expect(['?offset=40&limit=20', '?offset=45', ''].map(getCurrentPage)).toEqual([3, 3, 1])
  expect([getOffset('?offset=40'), getOffset('')]).toEqual([40, 0])
  // The offset is (page - 1) * limit, so page 3 gives 40. Page 0 gives 0 and not -20.
  expect([0, 1, 3].map((page) => countOffset(page, 20))).toEqual([0, 0, 40])
  // The other parameters survive the reset, and the result has no question mark.
  expect(doResetUrlPage({ search: '?page=4&query=abc' })).toBe('page=1&query=abc')
})
