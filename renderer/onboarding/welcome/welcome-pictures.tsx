/** Pictures for the welcome, made of the hub's blocks: hollow, solid, filling up, and one white. */
import type { ReactNode } from 'react'

import styles from './welcome-pictures.module.css'

const Picture = ({ children }: { children: ReactNode }) => (
  <svg viewBox="0 0 208 112" aria-hidden className={styles.picture}>
    {children}
  </svg>
)

type Box = readonly [x: number, y: number, width: number, height: number]

interface BoxesProps {
  boxes: readonly Box[]
  look: string
  opacity?: number
  corner?: number
}

const Boxes = ({ boxes, look, opacity, corner = 1 }: BoxesProps) =>
  boxes.map(([x, y, width, height]) => (
    <rect
      key={`${x},${y}`}
      x={x}
      y={y}
      width={width}
      height={height}
      rx={corner}
      opacity={opacity}
      className={look}
    />
  ))

const menu: readonly Box[] = [
  [43, 35, 20, 3],
  [43, 51, 16, 3],
  [43, 59, 23, 3],
  [43, 67, 18, 3],
  [43, 83, 22, 3],
  [43, 91, 15, 3],
  [43, 99, 20, 3],
]
const cards = [36.5, 62.5, 88.5].flatMap((y) => [82.5, 115.5, 148.5].map((x): Box => [x, y, 29, 22]))

/** The hub's window, with a bubble that explains a menu entry. */
export const TourPicture = () => (
  <Picture>
    <path className={styles.frame} d="M24 20a4 4 0 0 1 4-4h152a4 4 0 0 1 4 4v92H24z" />
    <path className={styles.page} d="M76 28h108v84H76z" />
    <path
      className={styles.hollow}
      opacity={0.6}
      d="M24.5 112V20a3.5 3.5 0 0 1 3.5-3.5h152a3.5 3.5 0 0 1 3.5 3.5v92"
    />
    <Boxes look={styles.solid} boxes={[[28.5, 34, 7, 7], ...menu]} />
    <Boxes
      look={styles.far}
      boxes={[
        [28.5, 46, 7, 7],
        [28.5, 58, 7, 7],
      ]}
    />
    <Boxes look={styles.moving} boxes={[[40, 41, 32, 7]]} />
    <Boxes look={styles.hollow} boxes={cards} corner={1.5} />
    <path className={styles.page} d="M80 38h67v36H80z" />
    <path
      className={styles.white}
      d="M74 45l6-5v-2a3 3 0 0 1 3-3h61a3 3 0 0 1 3 3v30a3 3 0 0 1-3 3H83a3 3 0 0 1-3-3V50z"
    />
    <Boxes
      look={styles.onWhite}
      boxes={[
        [87, 42, 26, 3],
        [124, 61, 16, 5],
      ]}
    />
    <Boxes
      look={styles.onWhite}
      opacity={0.4}
      boxes={[
        [87, 49, 52, 2],
        [87, 54, 40, 2],
      ]}
    />
  </Picture>
)

const SPACING = 14
const heights = [3, 3, 4, 2, 2, 3, 1, 0, 1, 2, 2, 3, 4, 4]
const GAP = heights.indexOf(0)

const solid = (column: number, row: number): Box => [7 + column * SPACING, 99 - row * SPACING, 12, 12]
const hollow = (column: number, row: number): Box => [7.5 + column * SPACING, 99.5 - row * SPACING, 11, 11]

/** Blocks fall into the one gap that is left for them. */
export const QuarkfallPicture = () => (
  <Picture>
    {heights.map((height, column) => (
      <g key={column}>
        {Array.from({ length: height }, (_, row) => (
          <Boxes
            key={row}
            look={row === height - 1 ? styles.solid : styles.far}
            boxes={[solid(column, row)]}
            corner={1.5}
          />
        ))}
      </g>
    ))}
    <Boxes look={styles.white} boxes={[solid(GAP, 4)]} corner={1.5} />
    {[1, 0.6, 0.3].map((opacity, at) => (
      <Boxes
        key={opacity}
        look={styles.hollow}
        boxes={[hollow(GAP, 5 + at)]}
        opacity={opacity}
        corner={1.5}
      />
    ))}
    <Boxes
      look={styles.hollow}
      boxes={[hollow(3, 5), hollow(4, 5), hollow(10, 5), hollow(10, 6), hollow(11, 5)]}
      corner={1.5}
    />
  </Picture>
)

/** One game leads to several channels, of which one is filling up. */
export const SetupPicture = () => (
  <Picture>
    <path className={styles.hollow} d="M68 56h32M84 26v60M84 26h16M84 86h16" />
    <Boxes look={styles.white} boxes={[[24, 45, 44, 22]]} corner={2} />
    <Boxes look={styles.solid} boxes={[[100, 15, 84, 22]]} corner={2} />
    <Boxes
      look={styles.hollow}
      boxes={[
        [100.5, 45.5, 83, 21],
        [100.5, 75.5, 83, 21],
      ]}
      corner={2}
    />
    <Boxes look={styles.solid} boxes={[[100, 45, 52, 22]]} corner={0} />
    <Boxes look={styles.moving} boxes={[[100, 64, 52, 3]]} corner={0} />
  </Picture>
)
