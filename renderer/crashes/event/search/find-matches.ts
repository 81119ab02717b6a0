import { visitInSlices } from '../../../foundation/helpers/helpers.ts'
import { searchPattern } from '../../../widgets/screen/screen.ts'

export interface Match {
  rowIndex: number
  column: number
  /** The position of the match in the text of that column. */
  at: number
}

/** Works in slices, because a single letter can have hundreds of thousands of matches in a long log. */
export async function findMatches<Row>(
  rows: readonly Row[],
  search: string,
  columns: readonly ((row: Row) => string)[],
  isWanted?: () => boolean,
): Promise<Match[]> {
  const matches: Match[] = []
  if (search === '') return matches
  const pattern = searchPattern(search)
  const visit = (row: Row, rowIndex: number) =>
    columns.forEach((textOf, column) => {
      const text = textOf(row)
      for (let found = pattern.exec(text); found; found = pattern.exec(text)) {
        matches.push({ rowIndex, column, at: found.index })
      }
    })
  await visitInSlices(rows, visit, isWanted)
  return matches
}
