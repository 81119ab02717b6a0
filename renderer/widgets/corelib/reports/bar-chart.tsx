/*
 * Draws counts over time as an SVG bar chart with a tooltip. `BarChart` measures its box and
 * stores a snapshot of its props together with the size. `Drawing` works from that snapshot alone,
 * so a parent that renders again with the same `time` leaves the picture as it is. `layOutBars`
 * supplies the positions, and a mouse move over a bar stores its point and the pointer's position,
 * from which the tooltip is placed.
 */
import './bar-chart.css'
import { useLayoutEffect, useRef, useState } from 'react'
import type { CSSProperties, MouseEvent } from 'react'

import { formatBigNumber, formatNumber } from '../../../../shared/text/numbers.ts'
import { formatDate } from '../../../foundation/dates/dates.ts'
import { describeBucket, getBucketHours, layOutBars } from './bar-chart-layout.ts'
import type { ChartPoint } from './bar-chart-layout.ts'
import { getChartColor, LINE_GRAPH_DEFAULT_MARGINS, setTooltipPosition } from './chart-helpers.ts'
import type { ChartMargins } from './chart-helpers.ts'

interface Dataset {
  name: string
  /** Evenly spaced and in chronological order. The last point only ends the last bucket. */
  data: readonly ChartPoint[]
  /**
   * Any CSS colour, custom properties included. Without it, the bars take the colour of index 0,
   * which they share with every other chart that asks for this index.
   */
  color?: string
}

interface BarChartProps {
  dataset: Dataset
  /** Must change whenever there is new data to draw. */
  time: string
  /**
   * Together they must not exceed the size of the box, or only an empty SVG is drawn.
   */
  margins?: ChartMargins
  /** Must be unique on the page. */
  chartName: string
  yLabel?: string
  /**
   * The index counts the labelled points from 0. The last point gets no label.
   */
  xAxisFormat?(time: Date, index: number): string
  yAxisFormat?(value: number, index: number): string
}

/** Shows counts over time. Data and size are read only when `time` changes. */
export function BarChart(props: BarChartProps) {
  const { time } = props
  const box = useRef<HTMLDivElement>(null)
  // Null until the box has been measured, so the first render contains only the empty box.
  const [drawn, setDrawn] = useState<DrawingProps | null>(null)

  // A layout effect runs before the browser paints, so the empty box of the first render is not
  // seen.
  useLayoutEffect(() => {
    const { clientWidth: width, clientHeight: height } = box.current!
    // The formatters are part of the snapshot too: a new `xAxisFormat` or `yAxisFormat` has no
    // effect until `time` changes.
    setDrawn({ ...props, size: { width, height } })
    // oxlint-disable-next-line react/exhaustive-deps
  }, [time])

  // The key remounts the drawing for a new `time`. This drops the state of a hovered bar, whose
  // point would belong to the old data.
  return (
    <div ref={box} className="barChart">
      {drawn && <Drawing key={drawn.time} {...drawn} />}
    </div>
  )
}

interface DrawingProps extends BarChartProps {
  size: { width: number; height: number }
}

const formatTime = (time: Date) => formatDate(time, 'hh:mm A')

function Drawing(props: DrawingProps) {
  const { dataset, size, margins = LINE_GRAPH_DEFAULT_MARGINS, chartName, yLabel } = props
  const { xAxisFormat = formatTime, yAxisFormat = formatBigNumber } = props
  const [pointed, setPointed] = useState<PointedBar | null>(null)
  const layout = layOutBars(dataset.data, size, margins)
  // The empty SVG keeps the measured size. Hooks must stay above this return.
  if (!layout) return <svg width={size.width} height={size.height} />

  const { innerWidth, innerHeight, plotWidth, bandWidth } = layout
  // Turns the pointer's position in the window into one within the chart's box, because the
  // tooltip is a child of that box and not of the SVG. With the box at 300 from the left, a
  // pointer at 340 gives an x of 40.
  const pointAt = (point: ChartPoint, { clientX, clientY, currentTarget }: MouseEvent) => {
    const box = currentTarget.closest('.barChart')!.getBoundingClientRect()
    setPointed({ point, x: clientX - box.left, y: clientY - box.top })
  }
  return (
    <>
      <svg width={size.width} height={size.height} role="img" aria-label={dataset.name}>
        <text className="barChartTitle" x={innerWidth - 16} y={margins.top}>
          {yLabel}
        </text>
        <g transform={`translate(${margins.left} ${margins.top})`}>
          {layout.valueTicks.map(({ value, y }, index) => (
            <g key={value} transform={`translate(0 ${y})`}>
              <path className="barChartGrid" d={`M0 0H${innerWidth}`} />
              <text className="barChartLabel" x={plotWidth + 8} dy="-0.4em">
                {yAxisFormat(value, index)}
              </text>
            </g>
          ))}
          <path className="barChartGrid" d={`M${plotWidth} 0V${innerHeight}`} />
          {layout.timeTicks.map((tick, index) => (
            <text key={index} className="barChartLabel" x={tick.x + 5} y={innerHeight + 16}>
              {xAxisFormat(tick.time, index)}
            </text>
          ))}
          {dataset.data.map((point, index) => (
            <Bar
              key={index}
              bandId={`highlight${index}${chartName}`}
              value={point.value}
              {...layout.bars[index]!}
              bandWidth={bandWidth}
              height={innerHeight}
              colour={dataset.color ?? getChartColor(0)}
              onMouseMove={(event) => pointAt(point, event)}
              onMouseLeave={() => setPointed(null)}
            />
          ))}
        </g>
      </svg>
      {pointed && <Tooltip {...pointed} dataset={dataset} />}
    </>
  )
}

interface BarProps {
  /**
   * Built from the bar's index and `chartName`, which is why chart names must differ within a
   * page.
   */
  bandId: string
  value: number
  /** The left edge of the bar's band. */
  x: number
  /** The top edge of the bar. */
  y: number
  /**
   * Zero when there are fewer than two points, since a single point does not span a bucket.
   */
  bandWidth: number
  /** The height of the whole plot. */
  height: number
  colour: string
  onMouseMove(event: MouseEvent): void
  onMouseLeave(): void
}

/**
 * The share of the band left empty on each side of the bar. In a band 100 pixels wide, the bar
 * starts at 20 and is 60 wide.
 */
const GAP = 0.2

function Bar(props: BarProps) {
  const { bandId, value, x, y, bandWidth, height, colour, onMouseMove, onMouseLeave } = props
  // The first rectangle covers the band at full height, the second is the bar. Only the bar
  // handles the mouse, so the space above it opens no tooltip. The number stands near the middle
  // of the bar: in a plot 200 high, a top edge at 100 puts it at 155, while a top edge at 196
  // would give 203 and is held at 196. A count of zero has no number.
  return (
    <g className="barChartBand" transform={`translate(${x} 0)`}>
      <rect id={bandId} width={bandWidth} height={height} />
      <rect
        className="barChartBar"
        style={{ '--bar': colour } as CSSProperties}
        x={GAP * bandWidth}
        y={y}
        width={(1 - 2 * GAP) * bandWidth}
        height={height - y}
        onMouseMove={onMouseMove}
        onMouseLeave={onMouseLeave}
      />
      {/* The number of a very low bar is just above the axis. */}
      {value > 0 && (
        <text className="barChartValue" x={bandWidth / 2} y={Math.min((y + height) / 2 + 5, height - 4)}>
          {formatNumber(value)}
        </text>
      )}
    </g>
  )
}

interface PointedBar {
  point: ChartPoint
  /** The pointer's position within the chart's box. */
  x: number
  y: number
}

/**
 * Its time span is calculated from the first two points of the dataset, so it fits the other bars
 * only if the points are evenly spaced.
 */
function Tooltip({ point, x, y, dataset }: PointedBar & { dataset: Dataset }) {
  const tooltip = useRef<HTMLDivElement>(null)
  // The element must exist before it can be measured, hence the effect. It runs again for each new
  // pointer position, before the paint, so the tooltip does not flash at its old place. The
  // offsets keep it off the pointer.
  useLayoutEffect(() => setTooltipPosition(tooltip.current!, x + 20, y - 30), [x, y])
  return (
    <div ref={tooltip} className="barChartTooltip" role="status">
      <b>{point.value}</b> {dataset.name}
      <div>{describeBucket(point.time, getBucketHours(dataset.data))}</div>
    </div>
  )
}
