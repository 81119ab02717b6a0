import { list, nullable, number, optional, record, text } from '../core/codec.ts'
import type { Codec, TypeOf } from '../core/codec.ts'
import { combineURLPaths } from '../text/urls.ts'
import type { APIParam } from './api-param.ts'
import { fetchAPI } from './fetch-api.ts'
import { fetchGuard } from './guards.ts'
import type { Fetched } from './guards.ts'

/**
 * Links to other pages of the list: path and query, relative to the backend's base URL. Empty if there is no such
 * page.
 */
export const PagingCodec = record({ first: text, last: text, next: text, previous: text }, 'Paging')
export type Paging = TypeOf<typeof PagingCodec>

export const DateHistogramCodec = record(
  {
    data: nullable(
      list(record({ platforms: list(record({ platform: text, count: number })), count: number, time: text })),
    ),
  },
  'DateHistogram',
)

export const ResponseBodyWithPagination = <T>(data: Codec<T>, name?: string) =>
  record(
    {
      data,
      paging: PagingCodec,
      total_data: optional(number),
      total_enabled: optional(number),
      date_histogram: optional(DateHistogramCodec),
      totalData: optional(number),
    },
    name ?? `ResponseBodyWithPagination<${data.name}>`,
  )

export interface NextPage<T> {
  apiParam: APIParam
  /** A link from the `paging` of an earlier reply. */
  path: string
  /** The same codec as for the first page. */
  codec: Codec<T>
}

export const fetchNextPage = <T>({ apiParam, path, codec }: NextPage<T>): Promise<Fetched<T>> =>
  fetchGuard(() => fetchAPI.get(combineURLPaths(apiParam.urls.baseUrl, path), apiParam), codec)
