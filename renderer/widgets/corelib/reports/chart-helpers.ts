import { scaleOrdinal } from 'd3-scale'

import { Enum } from '../../../../shared/core/enum.ts'
import { formatBigNumber } from '../../../../shared/text/numbers.ts'

export const AXIS_POSITION = Enum('TOP', 'RIGHT', 'BOTTOM', 'LEFT')

export interface ChartMargins {
  top: number
  right: number
  bottom: number
  left: number
}

export const LINE_GRAPH_DEFAULT_MARGINS: ChartMargins = { top: 10, right: 20, bottom: 40, left: 20 }

/** In pixels. */
export const CROSSHAIR_SIZE = 30

/** The index of each profiling value's colour in the palette. */
export const PROFILING_INDEX_COLORS = {
  frame_time: 0,
  game_time: 1,
  gpu_time: 2,
  draw_time: 3,
  fps: 4,
  memory: 5,
} as const

const palette = Array.from({ length: 10 }, (_, index) => `var(--series-${index})`)

/** Each new index gets the next colour of the palette, and keeps it until the page reloads. */
export const chartColors = scaleOrdinal<string, string>(palette)

export const getChartColor = (index: number): string => chartColors(String(index))

export const formatBigNumber2F = (number: number): string =>
  number >= 1000 ? formatBigNumber(number) : number.toFixed(2)

export const getPixelValue = (text: string): number => Number(text.replace('px', ''))

export const getTextWidth = (element: SVGGraphicsElement | null | undefined): number =>
  element?.getBBox().width ?? 0

/** Positions a tooltip in its container. It moves to the other side of the point when it would leave the container. */
export function setTooltipPosition(tooltip: HTMLElement, x: number, y: number): void {
  const { width, height } = tooltip.getBoundingClientRect()
  tooltip.style.left = `${x}px`
  tooltip.style.top = `${y}px`
  const container = (tooltip.offsetParent ?? tooltip.parentElement)?.getBoundingClientRect()
  if (!container) return
  const { right, bottom } = tooltip.getBoundingClientRect()
  if (right > container.right) tooltip.style.left = `${x - width}px`
  const above = y - height - 2 * CROSSHAIR_SIZE
  if (bottom > container.bottom && above > 0) tooltip.style.top = `${above}px`
}
