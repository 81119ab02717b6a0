/** The result table of a query to the graph service. */
import { boolean, list, nothing, nullable, number, record, text, union } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'

export const QueryMetaCodec = record({ rowsCount: number, sql: text, execution_time: text }, 'QueryMeta')

export const QueryValueCodec = list(list(union(text, number, nothing, boolean)))

export const QueryTableCodec = record(
  {
    columns: list(text),
    /** Null when there are no rows. */
    values: nullable(QueryValueCodec),
  },
  'QueryTable',
)

export const QueryResultCodec = record({ meta: QueryMetaCodec, result: QueryTableCodec }, 'QueryResult')
export type QueryResult = TypeOf<typeof QueryResultCodec>
