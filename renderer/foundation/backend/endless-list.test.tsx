import { QueryClientProvider } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'

import { right } from '../../../shared/core/result.ts'
import { renderHook } from '../testing/render.tsx'
import { endlessList } from './endless-list.ts'
import { makeQueryClient } from './query-client.ts'

interface Page {
  offset: number
  limit: number
}

const noLinks = { first: '', last: '', previous: '' }

test('a row that comes again with the next page stands there once, as it is now', async () => {
  const channels = Array.from({ length: 30 }, (_, at) => ({ id: `c${at}`, name: `Channel ${at}` }))
  const useChannels = endlessList(
    'channels',
    async ({ offset, limit }: Page) => {
      const data = channels.slice(offset, offset + limit)
      return right({ data, paging: { ...noLinks, next: offset + limit < channels.length ? 'more' : '' } })
    },
    ({ id }) => id,
  )
  const client = makeQueryClient()
  const { result } = renderHook(
    () => useChannels({}),
    undefined,
    (node) => <QueryClientProvider client={client}>{node}</QueryClientProvider>,
  )
  await vi.waitFor(() => expect(result.current.rows).toHaveLength(20))

  channels[19] = { id: 'c19', name: 'Renamed' }
  channels.unshift({ id: 'new', name: 'From a colleague' })
  result.current.fetchNext()
  await vi.waitFor(() => expect(result.current.rows).toHaveLength(30))
  expect(new Set(result.current.rows.map(({ id }) => id)).size).toBe(30)
  expect(result.current.rows[19]).toEqual({ id: 'c19', name: 'Renamed' })
})
