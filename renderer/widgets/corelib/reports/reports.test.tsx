/*
 * Checks the log filter, the bar chart and the chart helpers against small numbers that can be
 * worked out by hand. The filter, the layout and the bucket labels are called directly, while the
 * components are rendered and then read back from the DOM. Tooltip placement runs on a bare
 * element whose measurements are replaced, so it does not depend on real layout.
 */
import { expect, test, vi } from 'vitest'

import { act, click, find, findAll, render } from '../../testing.tsx'
import { describeBucket, layOutBars } from './bar-chart-layout.ts'
import { BarChart } from './bar-chart.tsx'
import { formatBigNumber2F, getChartColor, getPixelValue, setTooltipPosition } from './chart-helpers.ts'
import { filterLog, getLogFilterRegex } from './filter-log.ts'
import { LogFilter } from './log-filter.tsx'

const log = [
  'Engine: Error: out of memory',
  'Error: out of memory',
  'LogTemp: error: lower case',
  'LogTemp: Error: ',
  'LogSave: Warning: slow: Error: locked',
  ': Warning: at the start',
]

test('a log is filtered by the selected kinds and keeps its order, but the totals count all lines', async () => {
  const totals = { totalWarning: 2, totalError: 2 }
  expect(await filterLog(log, [])).toEqual({ filteredLogList: [], ...totals })
  expect(await filterLog(log, ['error'])).toEqual({ filteredLogList: [log[0], log[4]], ...totals })
  expect(await filterLog(log, ['error', 'warning'])).toEqual({
    filteredLogList: [log[0], log[4], log[5]],
    ...totals,
  })
  expect(getLogFilterRegex('error').exec(log[0]!)?.groups).toEqual({ class: 'e', msg: 'out of memory' })
  expect(getLogFilterRegex('warning').exec(log[5]!)?.groups).toEqual({ class: '', msg: 'at the start' })
})

test('a kind without any lines cannot be selected', () => {
  const toggleFilter = vi.fn()
  const { container } = render(
    <LogFilter logFilter={['error']} toggleFilter={toggleFilter} totalWarning={0} totalError={3} />,
  )
  expect(container.textContent).toBe('Show:Warning (0)Error (3)')
  // Both boxes are clicked, but the one for warnings is disabled by its count of zero and must not
  // report anything.
  findAll('[role=checkbox]').forEach(click)
  expect(toggleFilter.mock.calls).toEqual([['error']])
})

const margins = { top: 10, right: 20, bottom: 40, left: 20 }
/**
 * Month 11 is December, so `at(0)` is midnight on 1 December 2026, local time.
 */
const at = (hour: number) => new Date(2026, 11, 1, hour)

test('bars fill the plot, except for the space of the value labels', () => {
  const data = [5, 8, 0].map((value, index) => ({ time: at(index), value }))
  // The margins leave 290 - 20 - 20 = 250 by 250 - 10 - 40 = 200. The value labels take 50 of the
  // width, and the remaining 200 is split into two buckets of 100, as three points enclose two.
  const layout = layOutBars(data, { width: 290, height: 250 }, margins)!
  expect([layout.innerWidth, layout.innerHeight, layout.bandWidth]).toEqual([250, 200, 100])
  // The highest value, 8, is rounded up to an axis top of 10. A 5 is then halfway up at 100, an 8
  // at 40, and a 0 on the axis at 200, because y grows downwards.
  expect(layout.bars.map(({ x, y }) => [x, Math.round(y)])).toEqual([
    [0, 100],
    [100, 40],
    [200, 200],
  ])
  // The third point only ends the second bucket and gets no tick.
  expect(layout.timeTicks.map(({ x }) => x)).toEqual([0, 100])
  // Five ticks from 0 in steps of a fifth of the top. The top itself, 10, has no tick.
  expect(layout.valueTicks.map(({ value }) => value)).toEqual([0, 2, 4, 6, 8])
  // The side margins need 40 of the 30 pixels, so the inner width would be negative.
  expect(layOutBars(data, { width: 30, height: 250 }, margins)).toBeNull()
})

// The highest value is taken as 0 here, and the axis falls back to a top of 5. Otherwise it would
// have no extent.
test('without any points, the value axis has five steps', () => {
  const layout = layOutBars([], { width: 290, height: 250 }, margins)!
  expect(layout.valueTicks.map(({ value }) => value)).toEqual([0, 1, 2, 3, 4])
  expect([layout.bars, layout.timeTicks]).toEqual([[], []])
})

// The cases are hours within a day, exactly one day, several days in one month, and a range across
// two months. The end is exclusive: 72 hours from 29 November reach 2 December, so the label ends
// with the 1st.
test.each([
  [at(10), 1, '1 Dec 2026, 10:00 AM - 11:00 AM'],
  [at(0), 24, '1 Dec 2026'],
  [at(0), 72, '1 - 3 Dec 2026'],
  [new Date(2026, 10, 29), 72, '29 Nov 2026 - 1 Dec 2026'],
])('a bucket from %s over %i hours is labelled "%s"', (start, hours, text) => {
  expect(describeBucket(start, hours)).toBe(text)
})

test('a chart is redrawn only when its time changes, and shows the value of the hovered bar', () => {
  const dataset = (values: number[]) => ({
    name: 'crashes',
    data: values.map((value, index) => ({ time: at(index), value })),
  })
  // Zero margins still give a layout if the box measures 0 by 0, where the default margins would
  // leave nothing to draw.
  const chart = (time: string, values: number[]) => (
    <BarChart
      chartName="a"
      time={time}
      dataset={dataset(values)}
      margins={{ top: 0, right: 0, bottom: 0, left: 0 }}
    />
  )
  const values = () => findAll('.barChartValue').map(({ textContent }) => textContent)
  const { rerender } = render(chart('1', [1500, 0, 7, 0]))
  expect(values()).toEqual(['1.5k', '7'])
  // Every point has a band, even the last one, and the zeros without a number have one too.
  expect(findAll('[id^=highlight]').map(({ id }) => id)).toEqual([
    'highlight0a',
    'highlight1a',
    'highlight2a',
    'highlight3a',
  ])
  // New values under the same `time` must leave the drawing as it was.
  rerender(chart('1', [2, 0]))
  expect(values()).toEqual(['1.5k', '7'])
  rerender(chart('2', [2, 0]))
  expect(values()).toEqual(['2'])

  // The event has to bubble, because React listens at the root and not on the bar.
  act(() => void find('.barChartBar').dispatchEvent(new MouseEvent('mousemove', { bubbles: true })))
  expect(find('.barChartTooltip').textContent).toBe('2 crashes1 Dec 2026, 12:00 AM - 01:00 AM')
})

test('a tooltip moves to the other side of its point before it leaves the chart', () => {
  const tooltip = document.createElement('div')
  // The parent is not in the document, so the tooltip has no `offsetParent` and the helper falls
  // back to `parentElement`.
  document.createElement('div').append(tooltip)
  const box = (left: number, top: number, width: number, height: number) => ({
    width,
    height,
    right: left + width,
    bottom: top + height,
  })
  const pixels = (text: string) => getPixelValue(text) || 0
  // Reads the styles anew at each call, since the helper measures the tooltip again after it has
  // placed it.
  tooltip.getBoundingClientRect = () =>
    box(pixels(tooltip.style.left), pixels(tooltip.style.top), 100, 40) as DOMRect
  tooltip.parentElement!.getBoundingClientRect = () => box(0, 0, 400, 300) as DOMRect
  const placed = (x: number, y: number) => {
    setTooltipPosition(tooltip, x, y)
    return [tooltip.style.left, tooltip.style.top]
  }
  expect(placed(10, 20)).toEqual(['10px', '20px'])
  // The right edge would be at 350 + 100 = 450, beyond 400, so the left edge becomes 350 - 100 =
  // 250.
  expect(placed(350, 20)).toEqual(['250px', '20px'])
  // The bottom would be at 280 + 40 = 320, beyond 300. The tooltip moves up by its height and
  // twice the crosshair size: 280 - 40 - 60 = 180.
  expect(placed(10, 280)).toEqual(['10px', '180px'])
})

test('big numbers are shortened, and each index has its own colour', () => {
  // Numbers below 1000 keep two decimals instead of being shortened.
  expect([999, 1500].map(formatBigNumber2F)).toEqual(['999.00', '1.5k'])
  expect(getChartColor(7)).toBe(getChartColor(7))
  expect(getChartColor(7)).not.toBe(getChartColor(8))
})
