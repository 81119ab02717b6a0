/*
 * Offers a page of heavy work that is started by hand: drawing a table of 2,000 cells, drawing one
 * of 60,000, and filtering 100,000 log lines. The speed watch starts when the module loads, before
 * a button can be clicked. A drawn table is kept in state as an element and takes the place of the
 * one before it, while the filter reports only how many lines it kept.
 */
import { useState } from 'react'
import type { ReactNode } from 'react'
import { MemoryRouter } from 'react-router'

import { Row, Section } from '../../../gallery/sheet.tsx'
import { startSpeedWatch } from '../../speed-watch.ts'
import { Button } from '../button.tsx'
import { filterLog } from '../reports/filter-log.ts'
import { ScrollTable } from './scroll-table.tsx'
import { TableCell, TableHeader } from './table-cells.tsx'
import { Text, TruncatedTextTooltip } from '../texts/text.tsx'

startSpeedWatch()

interface SizeProps {
  columns: number
  rows: number
}

const listOf = <Value,>(length: number, make: (index: number) => Value) =>
  Array.from({ length }, (_, index) => make(index))

/**
 * Both sizes build their ids from the column number alone, so a width stored under speed_3 belongs
 * to column 3 of either table. For TableRows, 100 rows is still a short list and 5,000 is a long
 * one.
 */
const LargeTable = ({ columns, rows }: SizeProps) => (
  <ScrollTable
    className="largeTable"
    tableHead={() => (
      <tr>
        {listOf(columns, (column) => (
          <TableHeader key={column} resizableId={`speed_${column}`}>
            {`Column ${column}`}
          </TableHeader>
        ))}
      </tr>
    )}
    tableContent={() =>
      listOf(rows, (row) => (
        <tr key={row}>
          {listOf(columns, (column) => (
            <TableCell key={column}>
              <Text>{`${row}, release candidate ${column}`}</Text>
            </TableCell>
          ))}
        </tr>
      ))
    }
  />
)

/**
 * Built once at load, so that a click pays for the filter and not for the lines. Indexes 0, 20, 40
 * and so on give 5,000 error lines.
 */
const lines = listOf(100_000, (index) =>
  index % 20 === 0
    ? `LogHull: Error: hull ${index} was lost`
    : `LogTide: Display: solver woke ${index} times`,
)

/** Things that must stay fast, each started by its own button. */
export default function TablesSpeedPage() {
  const [shown, setShown] = useState<ReactNode>()
  const [kept, setKept] = useState('')

  async function filter() {
    const { filteredLogList } = await filterLog(lines, ['error'])
    setKept(`${filteredLogList.length} lines`)
  }

  return (
    <MemoryRouter>
      <TruncatedTextTooltip />
      <Section title="Speed">
        <Row>
          <Button buttonVariant="secondary" onClick={() => setShown(<LargeTable columns={20} rows={100} />)}>
            Draw 2,000 cells
          </Button>
          <Button buttonVariant="secondary" onClick={() => setShown(<LargeTable columns={12} rows={5000} />)}>
            Draw 12 × 5,000 cells
          </Button>
          <Button buttonVariant="secondary" onClick={() => void filter()}>
            Filter 100,000 lines
          </Button>
          <output>{kept}</output>
        </Row>
        <div style={{ display: 'flex', height: 480 }}>{shown}</div>
      </Section>
    </MemoryRouter>
  )
}
