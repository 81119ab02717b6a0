/*
 * A gallery page that shows the bar chart and the log filter with fixed sample data. The charts
 * cover hourly buckets, buckets of three days with their own colour and axis formats, and a
 * dataset without points. `FilteredLog` runs the real filter: a click changes the selection, an
 * effect filters the log again, and the result feeds both the counts and the printed lines. The
 * second `LogFilter` is frozen in its loading state.
 */
import { useEffect, useState } from 'react'

import { Example, Row, Section } from '../../../gallery/sheet.tsx'
import { BarChart } from './bar-chart.tsx'
import { filterLog } from './filter-log.ts'
import type { LogFilterKind } from './filter-log.ts'
import { LogFilter } from './log-filter.tsx'

const HOUR_MS = 3_600_000
/**
 * Months count from 0, so this is 11 January 2027 at 8:00 local time.
 */
const start = new Date(2027, 0, 11, 8)
/**
 * Ten points make nine buckets, as the last point only ends the ninth. The range from 4 to 1500
 * gives nearly flat bars next to high ones, and the zero inside shows a bar without a number.
 */
const counts = [4, 12, 31, 27, 0, 18, 1500, 820, 96, 0]

/**
 * Spaces the points evenly, as the chart requires. With 72 hours and five values they fall on 11,
 * 14, 17, 20 and 23 January.
 */
const bucketsOf = (hours: number, values = counts) =>
  values.map((value, index) => ({ time: new Date(start.getTime() + index * hours * HOUR_MS), value }))

/**
 * The chart takes its size from its box, so the samples set a height of their own.
 */
const size = { width: '100%', height: 240 }

/**
 * The fourth line counts only as a warning: its "Error:" follows a comma, while the filter looks
 * for a colon and a space before the word. The totals are therefore two warnings and one error.
 */
const log = [
  'LogInit: Display: Starting game',
  'LogTide: Warning: solver was woken 36 times',
  'LogHull: Error: hull 37 was released while awake',
  'LogSave: Warning: retried once, Error: still locked',
  'LogExit: Display: exit code 3',
]

export default function ReportsPage() {
  return (
    <>
      <Section title="Bar chart" note="Point at a bar for its span of time.">
        <div style={size}>
          <BarChart
            chartName="hours"
            time="1"
            yLabel="Crashes"
            dataset={{ name: 'crashes', data: bucketsOf(1) }}
          />
        </div>
        <Row>
          <Example name="days, with a colour of its own">
            <div style={{ width: 440, height: 160 }}>
              <BarChart
                chartName="days"
                time="1"
                yLabel="Sessions"
                xAxisFormat={(time) => String(time.getDate())}
                yAxisFormat={(value) => String(value)}
                dataset={{
                  name: 'sessions',
                  data: bucketsOf(72, [3, 9, 14, 6, 0]),
                  color: 'var(--series-2)',
                }}
              />
            </div>
          </Example>
          <Example name="without points">
            <div style={{ width: 320, height: 160 }}>
              <BarChart
                chartName="nothing"
                time="1"
                yLabel="Crashes"
                dataset={{ name: 'crashes', data: [] }}
              />
            </div>
          </Example>
        </Row>
      </Section>
      <Section title="Log filter">
        <FilteredLog />
        <LogFilter logFilter={[]} toggleFilter={() => {}} totalWarning={0} totalError={0} isLoading />
      </Section>
    </>
  )
}

function FilteredLog() {
  const [chosen, setChosen] = useState<LogFilterKind[]>(['error'])
  // Until the first run of the filter is done, the whole log is shown, and the zero totals keep
  // both checkboxes disabled.
  const [result, setResult] = useState({ filteredLogList: log, totalWarning: 0, totalError: 0 })
  useEffect(() => {
    void filterLog(log, chosen).then(setResult)
  }, [chosen])
  // Builds a new array in both cases. The effect compares by identity and would miss a change made
  // inside the old array.
  const toggle = (kind: LogFilterKind) =>
    setChosen(chosen.includes(kind) ? chosen.filter((other) => other !== kind) : [...chosen, kind])
  // With nothing selected, the filter returns no lines at all, so the full log is printed instead.
  return (
    <>
      <LogFilter logFilter={chosen} toggleFilter={toggle} {...result} />
      <pre style={{ font: 'var(--type-code)' }}>
        {(chosen.length > 0 ? result.filteredLogList : log).join('\n')}
      </pre>
    </>
  )
}
