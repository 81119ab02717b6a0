import { useId } from 'react'

/** Colours along a straight line, from one point of the 24 × 24 grid to another. */
export interface Gradient {
  from: readonly [x: number, y: number]
  to: readonly [x: number, y: number]
  /** Evenly spread, unless each colour says its place in percent. */
  colours: readonly (string | readonly [colour: string, percent: number])[]
}

export type Paint = string | Gradient

/** Path data on the 24 × 24 grid. */
export interface Shape {
  line?: string
  /** A path inside another one is a hole. */
  fill?: string
  /** Lines that are cut out of the filled part. */
  cut?: string
  /** Stands in for the icon's own paint. */
  paint?: Paint
}

/** A text alone is an outline. */
export type Drawing = string | Shape | readonly Shape[]

export type Size = number | readonly [width: number, height: number]

interface PictureProps {
  drawing: Drawing
  size: Size
  /** The drawing box, where it is not the grid itself. The grid then covers it, centred. */
  box?: Size
  paint?: Paint
  opacity?: number
  isSizedByStyle?: boolean
}

const GRID = 24

/** One drawing as an inline picture, with the same thin outline at every size. */
export function Picture(props: PictureProps) {
  const { drawing, size, box = GRID, paint = 'currentColor', opacity, isSizedByStyle } = props
  const id = useId()
  const [width, height] = sides(size)
  const [boxWidth, boxHeight] = sides(box)
  return (
    <svg
      {...(isSizedByStyle ? { style: { width, height } } : { width, height })}
      viewBox={`0 0 ${boxWidth} ${boxHeight}`}
      fill="none"
      strokeWidth={1.5}
      strokeLinecap="round"
      strokeLinejoin="round"
      opacity={opacity}
      aria-hidden
    >
      <g transform={placeGrid(boxWidth, boxHeight)}>
        {shapesOf(drawing).map((shape, index) => (
          <ShapePaths key={index} shape={shape} paint={shape.paint ?? paint} id={`${id}${index}`} />
        ))}
      </g>
    </svg>
  )
}

function ShapePaths({ shape, paint, id }: { shape: Shape; paint: Paint; id: string }) {
  const colour = typeof paint === 'string' ? paint : `url(#${id})`
  return (
    <>
      {typeof paint !== 'string' && <GradientDefinition id={id} gradient={paint} />}
      {shape.cut && <CutLines id={`${id}-cut`} lines={shape.cut} />}
      {shape.fill && (
        <path d={shape.fill} fill={colour} fillRule="evenodd" mask={shape.cut && `url(#${id}-cut)`} />
      )}
      {shape.line && <path d={shape.line} stroke={colour} vectorEffect="non-scaling-stroke" />}
    </>
  )
}

function CutLines({ id, lines }: { id: string; lines: string }) {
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

function shapesOf(drawing: Drawing): readonly Shape[] {
  if (typeof drawing === 'string') return [{ line: drawing }]
  return 'length' in drawing ? drawing : [drawing]
}

function sides(size: Size): readonly [number, number] {
  return typeof size === 'number' ? [size, size] : size
}

function placeGrid(boxWidth: number, boxHeight: number): string | undefined {
  if (boxWidth === GRID && boxHeight === GRID) return undefined
  const side = Math.max(boxWidth, boxHeight)
  return `translate(${(boxWidth - side) / 2} ${(boxHeight - side) / 2}) scale(${side / GRID})`
}
