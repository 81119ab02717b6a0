import { useCallback, useLayoutEffect, useRef } from 'react'

import { isLeft, mapRight } from '../../../shared/core/result.ts'
import { fetchState, joinById } from '../../foundation/backend/backend.ts'
import type { BackendCall, Caller, PageOfRows } from '../../foundation/backend/backend.ts'

interface Part {
  offset?: number
  limit?: number
}

/** Reads from the backend's link where the next page begins. */
function findNextOffset({ data, paging }: PageOfRows<unknown>): number {
  const [, query = ''] = paging.next.split('?')
  return Number(new URLSearchParams(query).get('offset')) || data.length
}

/**
 * If the next page doesn't begin later than this one, the list ends here. Otherwise it would load the same page
 * forever.
 */
function joinPages<Row>(
  before: PageOfRows<Row>,
  page: PageOfRows<Row>,
  idOf: (row: Row) => string,
): PageOfRows<Row> {
  const joined = { ...page, data: joinById([...before.data, ...page.data], idOf) }
  const isAtEnd = page.data.length === 0 || findNextOffset(joined) <= findNextOffset(before)
  return isAtEnd ? { ...joined, paging: { ...page.paging, next: '' } } : joined
}

/**
 * A list to which the screen can add the next page:
 *
 *   const viewers = useChannelViewerList()
 *   viewers.fetchNext({ namespace, gameId, channelId })
 *
 * `fetchData` with `keepsData` loads as many rows again as there were.
 */
export function growingPage<Argument extends Part & object, Row>(
  call: BackendCall<Argument, PageOfRows<Row>>,
  idOf: (row: Row) => string,
) {
  type Question = Omit<Argument, 'apiAsyncParam' | 'before'>
  type List = PageOfRows<Row>

  async function readPage(question: object, before?: List) {
    const part = before && { offset: findNextOffset(before) }
    const page = await call({ ...question, ...part } as unknown as Argument)
    return mapRight(page, (found) => (before ? joinPages(before, found, idOf) : found))
  }
  const useRead = fetchState(
    async ({ before, rows = 0, ...question }: Question & Caller & { before?: List; rows?: number }) => {
      let list = await readPage(question, before)
      while (!isLeft(list) && list.right.paging.next && list.right.data.length < rows)
        list = await readPage(question, list.right)
      return list
    },
  )

  return function useGrowingPage(given: Partial<Caller> = {}) {
    const read = useRead(given)
    const { data: before, fetchData: readFirst } = read
    type Asked = Parameters<typeof readFirst>

    const shownRows = useRef(0)
    useLayoutEffect(() => {
      shownRows.current = before?.data.length ?? 0
    }, [before])
    const fetchData = useCallback(
      (question: Asked[0], asking?: Asked[1]) =>
        readFirst(asking?.keepsData ? { ...question, rows: shownRows.current } : question, asking),
      [readFirst],
    )
    /** Does nothing at the end of the list. */
    const fetchNext = useCallback(
      async (question: Asked[0], asking?: Asked[1]) =>
        before?.paging.next ? readFirst({ ...question, before }, { ...asking, keepsData: true }) : null,
      [before, readFirst],
    )
    return { ...read, fetchData, fetchNext }
  }
}
