import { scaleLinear, scaleTime } from 'd3-scale'

import { dayjs, formatDate } from '../../../foundation/dates/dates.ts'
import type { ChartMargins } from './chart-helpers.ts'

export interface ChartPoint {
  time: Date
  value: number
}

/** Space for the value labels to the right of the bars, in pixels. */
const VALUE_LABELS_WIDTH = 50
const VALUE_STEPS = 5

/** Calculates all positions in a chart of this size. Null when the margins leave no space. */
export function layOutBars(
  data: readonly ChartPoint[],
  { width, height }: { width: number; height: number },
  margins: ChartMargins,
) {
  const innerWidth = width - margins.left - margins.right
  const innerHeight = height - margins.top - margins.bottom
  if (innerWidth < 0 || innerHeight < 0) return null

  const plotWidth = innerWidth - VALUE_LABELS_WIDTH
  const highest = Math.max(0, ...data.map(({ value }) => value))
  const toY = scaleLinear()
    .domain([0, Math.ceil(highest / VALUE_STEPS) * VALUE_STEPS || VALUE_STEPS])
    .nice()
    .range([innerHeight, 0])
  const top = toY.domain()[1]!
  const toX = scaleTime()
    .domain([data[0]?.time ?? 0, data.at(-1)?.time ?? 0])
    .range([0, plotWidth])

  // Each point starts a bucket, except for the last one, which only ends the bucket before it.
  const bandWidth = data.length > 1 ? plotWidth / (data.length - 1) : 0
  return {
    innerWidth,
    innerHeight,
    plotWidth,
    bandWidth,
    bars: data.map(({ value }, index) => ({ x: index * bandWidth, y: toY(value) })),
    timeTicks: data.slice(0, -1).map(({ time }) => ({ time, x: toX(time) })),
    valueTicks: Array.from({ length: VALUE_STEPS }, (_, step) => {
      const value = (top * step) / VALUE_STEPS
      return { value, y: toY(value) }
    }),
  }
}

const HOUR_MS = 3_600_000

/** The time range of a bucket as text: hours within a day, one day, or several days. */
export function describeBucket(start: Date, hours: number): string {
  const end = new Date(start.getTime() + hours * HOUR_MS)
  const day = formatDate(start, 'D MMM YYYY')
  if (hours < 24) return `${day}, ${formatDate(start, 'hh:mm A')} - ${formatDate(end, 'hh:mm A')}`
  if (hours < 48) return day
  const isInOneMonth = dayjs(start).isSame(end, 'month')
  const firstDay = isInOneMonth ? formatDate(start, 'D') : day
  return `${firstDay} - ${dayjs(end).subtract(1, 'day').format('D MMM YYYY')}`
}

export const getBucketHours = ([first, second]: readonly ChartPoint[]): number =>
  first && second ? (second.time.getTime() - first.time.getTime()) / HOUR_MS : 0
