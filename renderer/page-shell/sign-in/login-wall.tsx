import clsx from 'clsx'

import styles from './login.module.css'

/** Builds in a studio: hollow ones, those that are on this machine, one on its way, and one to play. */
const PATTERN = [
  '......#',
  '...#.##',
  '....###',
  '..#.O##',
  '...%###',
  '....##.',
  '..#.###',
  '...#.##',
  '.....##',
  '...#.##',
]
/** Enough for a very large window. */
const ROWS = 28
const COLUMNS = 24

const looks: Record<string, string> = { '#': styles.here, O: styles.lit, '%': styles.filling }

/** Beyond its own size the pattern goes on with its last three columns, shifted from row to row. */
function cellAt(row: number, column: number): string {
  const line = PATTERN[row % PATTERN.length]!
  const isOwn = row < PATTERN.length && column < line.length
  const cell = line[column < line.length ? column : 4 + ((column + row) % 3)]!
  return isOwn || cell === '.' ? cell : '#'
}

const cells = Array.from({ length: ROWS * COLUMNS }, (_, at) => ({
  column: at % COLUMNS,
  cell: cellAt(Math.floor(at / COLUMNS), at % COLUMNS),
}))

export const LoginWall = () => (
  <div className={styles.wall} style={{ gridTemplateColumns: `repeat(${COLUMNS}, 140px)` }} aria-hidden>
    {cells.map(({ cell }, at) => (
      <i key={at} className={clsx(looks[cell])} />
    ))}
  </div>
)
