import './icons.css'
import { useId } from 'react'

/** A linear gradient between two points of the grid. */
export interface Gradient {
  from: readonly [x: number, y: number]
  to: readonly [x: number, y: number]
  /** The colours are spread evenly unless they contain a position in percent. */
  colours: readonly (string | readonly [colour: string, percent: number])[]
}

export type Paint = string | Gradient

/**
 * A shape on a grid of 24 × 24. Place horizontal and vertical lines at 3.75, 5.25, 6.75 and so on. Those are sharp at
 * 16 pixels and at 24.
 */
export interface Shape {
  line?: string
  /** Path data. A path inside another one becomes a hole. */
  fill?: string
  /** Path data of lines that are cut out of the fill. */
  cut?: string
  /** Path data of the visible area, if a part of the grid is needed for something else. */
  frame?: string
  /** The width of the lines in pixels. */
  weight?: number
  /** Overrides the icon's colour. */
  paint?: Paint
}

/** A string is the path data of a line. */
export type Drawing = string | Shape | readonly Shape[]

export type Size = number | readonly [width: number, height: number]

export interface PictureProps {
  drawing: Drawing
  size: Size
  /** The size of the view box, if it is not 24 × 24. The grid is centred and scaled to cover it. */
  box?: Size
  paint?: Paint
  weight?: number
  opacity?: number | string
  className?: string
  isSizedByStyle?: boolean
}

const GRID = 24

/** Renders a drawing as an inline SVG. Line widths don't change with the size. */
export function Picture(props: PictureProps) {
  const { drawing, size, box = GRID, paint = 'currentColor', weight = 1.5, isSizedByStyle, ...rest } = props
  const id = useId()
  const [width, height] = sidesOf(size)
  const [boxWidth, boxHeight] = sidesOf(box)
  return (
    <svg
      {...rest}
      {...(isSizedByStyle ? { style: { width, height } } : { width, height })}
      viewBox={`0 0 ${boxWidth} ${boxHeight}`}
      fill="none"
      strokeWidth={weight}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden
    >
      <g transform={placeGrid(boxWidth, boxHeight)}>
        {shapesOf(drawing).map((shape, index) => (
          <ShapeLayer key={index} id={`${id}${index}`} shape={shape} paint={shape.paint ?? paint} />
        ))}
      </g>
    </svg>
  )
}

function ShapeLayer({ id, shape, paint }: { id: string; shape: Shape; paint: Paint }) {
  const { line, fill, cut, frame, weight } = shape
  const colour = typeof paint === 'string' ? paint : `url(#${id}-paint)`
  return (
    <g clipPath={frame && `url(#${id}-frame)`}>
      {typeof paint !== 'string' && <GradientDefinition id={`${id}-paint`} gradient={paint} />}
      {frame && (
        <clipPath id={`${id}-frame`}>
          <path d={frame} />
        </clipPath>
      )}
      {cut && <CutDefinition id={`${id}-cut`} lines={cut} />}
      {fill && <path d={fill} fill={colour} fillRule="evenodd" mask={cut && `url(#${id}-cut)`} />}
      {line && <path d={line} stroke={colour} strokeWidth={weight} vectorEffect="non-scaling-stroke" />}
    </g>
  )
}

function CutDefinition({ id, lines }: { id: string; lines: string }) {
  return (
    <mask id={id} maskUnits="userSpaceOnUse" x="0" y="0" width={GRID} height={GRID}>
      <path d={`M0 0h${GRID}v${GRID}H0z`} fill="white" />
      <path d={lines} stroke="black" vectorEffect="non-scaling-stroke" />
    </mask>
  )
}

function GradientDefinition({ id, gradient }: { id: string; gradient: Gradient }) {
  const { from, to, colours } = gradient
  return (
    <linearGradient id={id} gradientUnits="userSpaceOnUse" x1={from[0]} y1={from[1]} x2={to[0]} y2={to[1]}>
      {colours.map((stop, index) => {
        const [colour, percent] =
          typeof stop === 'string' ? [stop, (100 * index) / (colours.length - 1)] : stop
        return <stop key={index} offset={`${percent}%`} stopColor={colour} />
      })}
    </linearGradient>
  )
}

export function shapesOf(drawing: Drawing): readonly Shape[] {
  if (typeof drawing === 'string') return [{ line: drawing }]
  return 'length' in drawing ? drawing : [drawing]
}

function sidesOf(size: Size): readonly [number, number] {
  return typeof size === 'number' ? [size, size] : size
}

function placeGrid(boxWidth: number, boxHeight: number): string | undefined {
  if (boxWidth === GRID && boxHeight === GRID) return undefined
  const side = Math.max(boxWidth, boxHeight)
  return `translate(${(boxWidth - side) / 2} ${(boxHeight - side) / 2}) scale(${side / GRID})`
}
