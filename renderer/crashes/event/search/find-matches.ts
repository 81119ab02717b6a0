import { visitInSlices } from '../../../foundation/helpers/helpers.ts'
import { searchPattern } from '../../../widgets/screen/screen.ts'

export interface Match {
  rowIndex: number
  column: number
  /** Where in the text of that column it begins. */
  at: number
}

/** Row by row. A letter stands in a long log some hundred thousand times. */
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
