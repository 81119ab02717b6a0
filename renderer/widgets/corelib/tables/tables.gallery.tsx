/*
 * Shows the table widgets in their various states on one gallery page, with fixed data and no
 * requests. The whole page sits in a router that keeps its address in memory, and the tables of
 * crashes read their sort order from it. A click on a sortable header navigates to a new query,
 * the changed address renders those tables again, and the same column is then marked in each of
 * them. Only the marks change, because the rows keep the order of the sample data. The numbered
 * pagers share a page number in the same way, through the state of the page.
 */
import { useState } from 'react'
import type { ReactNode } from 'react'
import { Link, MemoryRouter, useLocation, useNavigate } from 'react-router'

import { FetchErrorNetwork } from '../../../../shared/request/failures.ts'
import { getSortByParamKey } from '../../../../shared/text/query.ts'
import { Example, Row, Section } from '../../../gallery/sheet.tsx'
import { HeaderWidthPercentage, ResizableHeaderColumn } from '../../app/records/resizable-header-column.tsx'
import { Button } from '../button.tsx'
import { Checkbox } from '../choices/checkbox.tsx'
import { CommonError } from '../messages/common-error.tsx'
import { PaginationNumber } from './pagination-number.tsx'
import { Pagination, PaginationNoTotalData } from './pagination.tsx'
import { ScrollTable } from './scroll-table.tsx'
import { SortTableHeader } from './sort-table-header.tsx'
import { TableCell, TableHeader } from './table-cells.tsx'
import { TableControlHookContext, useTableControl } from './table-control.ts'
import { InfoTableHeader, TimeZoneTooltip } from './table-header-extras.tsx'
import { Table, TableContainer } from './table.tsx'
import { Tag } from '../texts/tag.tsx'
import { TanstackTable } from './tanstack-table.tsx'
import { Text, TruncatedTextTooltip } from '../texts/text.tsx'

/**
 * The titles must differ, because CrashTable uses them as row keys. It also marks the row at index
 * 2 as selected, so a list with fewer than three entries would no longer show that look.
 */
const crashes = [
  { title: 'Hull released while its island was awake', events: 191, users: 88, date: '11 Jan 2027, 09:41' },
  { title: 'Lantern mesh missing', events: 163, users: 71, date: '11 Jan 2027, 08:12' },
  { title: 'Save file locked', events: 88, users: 41, date: '10 Jan 2027, 23:58' },
]
type Crash = (typeof crashes)[number]

/**
 * Each key is at once a field of a crash, the sort key, the tag for column styles and the end of
 * the id for resizing. The constant assertion keeps the keys as literal types, without which
 * `crash[key]` would not type-check. The widths add up to 100%.
 */
const columns = [
  { key: 'title', title: 'Crash', width: '42%', look: '' },
  { key: 'events', title: 'Events', width: '16%', look: 'isNumber' },
  { key: 'users', title: 'Users', width: '16%', look: 'isNumber' },
  { key: 'date', title: 'Last seen', width: '26%', look: '' },
] as const

/**
 * Items align to the start because a grid would otherwise stretch a short example to the height of
 * its neighbour.
 */
const halves = { display: 'grid', gridTemplateColumns: '1fr 1fr', gap: '24px 48px', alignItems: 'start' }

/**
 * Repeats the three crashes four times; index 4, for example, gives 4 % 3 = 1, the second crash.
 * The titles are therefore not unique here and cannot serve as row keys.
 */
const manyCrashes = Array.from({ length: 12 }, (_, index) => crashes[index % crashes.length]!)
const nothing = () => {}

/** A report as screens build it: the address contains the sort order, and the control highlights the hovered column. */
function CrashTable({ id, ...state }: { id?: string } & Partial<Parameters<typeof ScrollTable>[0]>) {
  // Needs a router above it. Tables under the same router share one address, so sorting one of
  // them marks the column in all of them.
  const { search } = useLocation()
  const navigate = useNavigate()
  // Each table has its own control, so hovering over a column highlights it in this table only.
  // Moving between elements inside a header fires mouseout and then mouseover, which removes the
  // style and adds it again; since styles are kept in a set, repeated calls do no harm.
  const control = useTableControl()
  const sorted = getSortByParamKey(search)
  // Header and cells must get the same tag, because the tag is all that connects them. At
  // `?sortBy=events:desc` the sorted key is `events`, so that column alone gets the `sort` class,
  // in its header and in its cells.
  const configOf = (key: string) => ({ columnStylingTag: key, isSortActive: key === sorted })
  return (
    <TableControlHookContext value={control}>
      <ScrollTable
        {...state}
        tableHead={() => (
          <tr>
            {columns.map(({ key, title, width, look }) => (
              <TableHeader
                key={key}
                className={look}
                style={{ width }}
                tableControlConfig={configOf(key)}
                resizableId={id && `${id}_${key}`}
                onMouseOver={() => control.addColumnStyle(key, 'highlight')}
                onMouseOut={() => control.removeColumnStyle(key, 'highlight')}
              >
                <SortTableHeader sortKey={key} onClick={(query) => void navigate(`?${query}`)}>
                  {title}
                </SortTableHeader>
                {key === 'date' && (
                  <InfoTableHeader>
                    <TimeZoneTooltip />
                  </InfoTableHeader>
                )}
              </TableHeader>
            ))}
          </tr>
        )}
        tableContent={() =>
          crashes.map((crash, index) => (
            <tr key={crash.title} className={index === 2 ? 'selected' : undefined}>
              {columns.map(({ key, look }) => (
                <TableCell key={key} className={look} tableControlConfig={configOf(key)}>
                  {key === 'title' ? (
                    <Link to="/issue">
                      <Text>{crash.title}</Text>
                    </Link>
                  ) : (
                    <Text>{crash[key]}</Text>
                  )}
                </TableCell>
              ))}
            </tr>
          ))
        }
      />
    </TableControlHookContext>
  )
}

/**
 * Made once as a plain value, so the failed state can be shown without a request that fails.
 */
const noService = FetchErrorNetwork.make({})

/**
 * Only the ready table receives the id. With `gallery` its first column is resized under
 * `gallery_title`; the other three pass no id on, so their headers have no resizer and cannot
 * write to the same stored widths.
 */
export const TableStates = ({ id }: { id?: string }) => (
  <div style={halves}>
    <Example name="ready">
      <div style={{ width: '100%' }} data-table="ready">
        <CrashTable id={id} />
      </div>
    </Example>
    <Example name="loading">
      <div style={{ width: '100%' }}>
        <CrashTable isLoading />
      </div>
    </Example>
    <Example name="empty">
      <div style={{ width: '100%' }}>
        <CrashTable isTableDataExist={false} noDataText="No crashes in these seven days" />
      </div>
    </Example>
    <Example name="failed">
      <div style={{ width: '100%' }}>
        <CrashTable
          isTableDataExist={false}
          errorMessage={
            <CommonError
              error={noService}
              handler={
                <Button buttonVariant="secondary" buttonSize="small">
                  Refresh
                </Button>
              }
            />
          }
        />
      </div>
    </Example>
  </div>
)

/**
 * Defined outside the component, like the rows, so that both keep their identity between renders.
 * TanStack Table recomputes its model when it receives a new array of columns or data.
 */
const tanstackColumns = [
  { id: 'crash', header: 'Crash', accessorFn: (crash: Crash) => crash.title },
  { id: 'events', header: 'Events', accessorFn: (crash: Crash) => crash.events },
  {
    id: 'keep',
    // A header may be a string or a function. This column reads no field of the crash, so it has a
    // cell renderer in place of an accessor.
    header: () => 'Resolve',
    cell: () => <Checkbox label="with the ticket" onChange={nothing} />,
  },
]

/**
 * The links fit a current page of 2 with 20 entries per page: offset 0 is page 1, and offset 40 is
 * page 40 / 20 + 1 = 3.
 */
const paging = { first: '', previous: '/a?offset=0&limit=20', next: '/a?offset=40&limit=20', last: '' }

/**
 * Sorting changes only the address in memory, never that of the window. The initial entry is read
 * once, when the router mounts, and makes the tables start with `events` in descending order.
 */
const InRouter = ({ children }: { children: ReactNode }) => (
  <MemoryRouter initialEntries={['/?sortBy=events:desc']}>{children}</MemoryRouter>
)

export default function TablesPage() {
  // Shared by both Pagination examples and by PaginationNumber, so a click in one moves the
  // others. The totals must agree for that: 191 entries at 20 per page fill 9.55 pages, hence the
  // 10 pages given to PaginationNumber. The pagers that work by links ignore this state and stay
  // on page 2.
  const [page, setPage] = useState(3)
  return (
    <InRouter>
      <TruncatedTextTooltip />
      <Section title="Tables, four states" note="Columns can be sorted and dragged.">
        <TableStates id="gallery" />
        <div style={halves}>
          <Example name="a reload">
            <div style={{ width: '100%' }}>
              <CrashTable isFetching />
            </div>
          </Example>
          <Example name="large rows">
            <div style={{ width: '100%' }}>
              <CrashTable rowSize="large" disabled />
            </div>
          </Example>
        </div>
      </Section>
      <Section title="Plain tables">
        <div style={halves}>
          <TableContainer>
            <Table
              tableHead={() => (
                <tr>
                  <th>Setting</th>
                  <th>Value</th>
                </tr>
              )}
              tableContent={() => (
                <tr>
                  <td>Graphics</td>
                  <td>High</td>
                </tr>
              )}
            />
          </TableContainer>
          <TanstackTable data={manyCrashes} columns={tanstackColumns} />
        </div>
        <table className="dataTable">
          <thead>
            <tr>
              <ResizableHeaderColumn width={HeaderWidthPercentage.width40}>Version</ResizableHeaderColumn>
              <ResizableHeaderColumn>Platform</ResizableHeaderColumn>
              <th>Author</th>
            </tr>
          </thead>
          <tbody>
            <tr>
              <td>0.14.2</td>
              <td>Windows</td>
              <td>Odo Marsk</td>
            </tr>
          </tbody>
        </table>
      </Section>
      <Section title="Tags">
        <Row>
          <Tag label="Users" value="88" />
          <Tag label="Ticket" value="Create" onClick={nothing} />
          <Tag label="Resolved" />
        </Row>
      </Section>
      <Section title="Pages">
        <Pagination currentPage={page} changePage={setPage} limitPerPage={20} totalData={191} time="0.3 s" />
        <Row>
          <Example name="without a total">
            <Pagination currentPage={page} changePage={setPage} />
          </Example>
          <Example name="by links">
            <PaginationNoTotalData currentPage={2} onChangePage={nothing} paging={paging} />
          </Example>
          <Example name="by links, with all buttons">
            <PaginationNoTotalData
              currentPage={2}
              onChangePage={nothing}
              paging={paging}
              isHideFirstLastButton={false}
            />
          </Example>
        </Row>
        <PaginationNumber currentPage={page} changePage={setPage} totalPage={10} />
      </Section>
    </InRouter>
  )
}
