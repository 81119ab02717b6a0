/** For screens that need every row of a list that the backend returns in pages. */
import type { Codec } from '../../../shared/core/codec.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { APIParamCall } from '../../../shared/request/api-param-call.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { fetchNextPage } from '../../../shared/request/pagination.ts'
import type { BackendCall, Caller } from './calls.ts'
import { ROWS_PER_PAGE } from './endless-list.ts'
import type { PageOfRows } from './endless-list.ts'
import { fetchState } from './fetch-state.ts'

/** Requests in parallel, because a channel with thousands of followers has a hundred pages. */
const PAGES_AT_ONCE = 6

/** Reads all pages of a list, several in parallel where the backend returns the number of rows. */
export const everyPage =
  <Argument extends object, Row>(
    call: BackendCall<Argument, PageOfRows<Row>>,
    { rowsPerPage = ROWS_PER_PAGE } = {},
  ) =>
  async (argument: Omit<Argument, 'offset' | 'limit'>): Promise<Result<ExtendedFetchErrors, Row[]>> => {
    const read = (offset: number) => call({ ...argument, offset, limit: rowsPerPage } as unknown as Argument)
    const rows: Row[] = []
    for (let offset = 0, link = '', count = 1; ;) {
      const pages = await Promise.all(
        Array.from({ length: count }, (_, at) => read(offset + at * rowsPerPage)),
      )
      offset += count * rowsPerPage
      for (const page of pages) {
        if (isLeft(page)) return page
        const { data, paging, total_data: total = 0 } = page.right
        rows.push(...data)
        // Stops for a service that repeats the same link, which would otherwise loop forever.
        if (paging.next === '' || paging.next === link || data.length === 0) return right(rows)
        link = paging.next
        count = Math.min(Math.max(Math.ceil((total - offset) / rowsPerPage), 1), PAGES_AT_ONCE)
      }
    }
  }

/** Like `everyPage`, for a list whose first request has no paging parameters. Follows the link in each answer. */
export const everyLinkedPage =
  <Argument extends object, Row>(
    call: BackendCall<Argument & Caller, PageOfRows<Row>>,
    codec: Codec<PageOfRows<Row>>,
  ) =>
  async (argument: Argument & Caller): Promise<Result<ExtendedFetchErrors, Row[]>> => {
    const rows: Row[] = []
    const followed = new Set<string>()
    let page = await call(argument)
    while (!isLeft(page)) {
      const { data, paging } = page.right
      rows.push(...data)
      // Stops at a link that was already followed, which would otherwise loop forever.
      if (paging.next === '' || followed.has(paging.next)) return right(rows)
      followed.add(paging.next)
      const link = { path: paging.next, codec }
      page = await APIParamCall.call(argument.apiAsyncParam, fetchNextPage<PageOfRows<Row>>, link)
    }
    return page
  }

/**
 * All rows of a list that the backend returns in pages:
 *
 *   export const useAllChannelViewerList = allPages(retried(fetchChannelViewerList))
 */
export const allPages = <Argument extends object, Row>(call: BackendCall<Argument, PageOfRows<Row>>) =>
  fetchState(everyPage(call), { start: [] as Row[], keepsError: true, keepsData: true })
