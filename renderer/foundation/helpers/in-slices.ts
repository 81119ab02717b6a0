/** Half of a 16 ms frame. The other half is left for the page. */
const SLICE_MS = 8
const ROWS_PER_LOOK_AT_THE_CLOCK = 500

const giveWay = () => new Promise<void>((resolve) => void setTimeout(resolve))

/**
 * Visits every row of a long list in short slices, so that the page stays responsive. Stops early when `isWanted`
 * returns false.
 */
export async function visitInSlices<Row>(
  rows: readonly Row[],
  visit: (row: Row, index: number) => void,
  isWanted = () => true,
): Promise<void> {
  let sliceEndMs = performance.now() + SLICE_MS
  for (const [index, row] of rows.entries()) {
    visit(row, index)
    if (index % ROWS_PER_LOOK_AT_THE_CLOCK !== 0 || performance.now() <= sliceEndMs) continue
    await giveWay()
    if (!isWanted()) return
    sliceEndMs = performance.now() + SLICE_MS
  }
}
