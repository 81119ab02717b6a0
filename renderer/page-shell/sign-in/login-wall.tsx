import clsx from 'clsx'

import styles from './login.module.css'

/**
 * A picture of builds in a studio: most are on this machine (#), some are not (.), one is loading (%), and one is
 * ready to play (O).
 */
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

/** To the right of the pattern, its last three columns repeat, shifted by one in each row. */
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
