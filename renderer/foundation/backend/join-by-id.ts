/**
 * Removes duplicates. A row that moved to the next page while the list was read keeps its first position and its
 * newest state.
 */
export const joinById = <Row>(rows: readonly Row[], idOf: (row: Row) => string): Row[] => [
  ...new Map(rows.map((row) => [idOf(row), row])).values(),
]
