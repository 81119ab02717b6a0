/** Helpers for tools that read several records, with a limit on how many they request. */

const MAX_PAGES = 2
const PAGE_LENGTH = 20
const BATCH_LENGTH = 10

interface ListPage<Row> {
  data: Row[]
  paging: { next: string }
}

/** Pass this to `catch` to end a list at a page that fails, so that the earlier pages are kept. */
export const noMorePages = () => ({ data: [], paging: { next: '' } })

export async function gatherPages<Row>(
  askPage: (page: { offset: number; limit: number }) => Promise<ListPage<Row>>,
): Promise<Row[]> {
  const rows: Row[] = []
  for (let page = 0; page < MAX_PAGES; page++) {
    const { data, paging } = await askPage({ offset: page * PAGE_LENGTH, limit: PAGE_LENGTH })
    rows.push(...data)
    if (!paging.next || data.length < PAGE_LENGTH) break
  }
  return rows
}

/** Calls `make` for each item, a few at a time. Items that fail are skipped. */
export async function inBatches<Item, Made>(
  items: readonly Item[],
  make: (item: Item) => Promise<Made>,
): Promise<Made[]> {
  const made: Made[] = []
  for (let at = 0; at < items.length; at += BATCH_LENGTH) {
    const outcomes = await Promise.allSettled(items.slice(at, at + BATCH_LENGTH).map(make))
    for (const outcome of outcomes) if (outcome.status === 'fulfilled') made.push(outcome.value)
  }
  return made
}
