/** A row that has moved to the next page meanwhile stands at its first place, as it is now. */
export const joinById = <Row>(rows: readonly Row[], idOf: (row: Row) => string): Row[] => [
  ...new Map(rows.map((row) => [idOf(row), row])).values(),
]
