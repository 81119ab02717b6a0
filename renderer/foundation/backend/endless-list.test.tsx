import { QueryClientProvider } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { FetchErrorWithResponse } from '../../../shared/request/failures.ts'
import { renderHook } from '../testing/render.tsx'
import { repeating } from './calls.ts'
import { endlessList, useReadOn } from './endless-list.ts'
import type { PageOfRows } from './endless-list.ts'
import { makeQueryClient } from './query-client.ts'

interface Page {
  offset: number
  limit: number
}

const noLinks = { first: '', last: '', previous: '' }

const drawList = <Hook,>(useList: () => Hook) => {
  const client = makeQueryClient()
  const { result } = renderHook(
    () => useList(),
    undefined,
    (node) => <QueryClientProvider client={client}>{node}</QueryClientProvider>,
  )
  return { client, result }
}

test('a row that the next page repeats is listed once, in its newest state', async () => {
  const channels = Array.from({ length: 30 }, (_, at) => ({ id: `c${at}`, name: `Channel ${at}` }))
  const useChannels = endlessList(
    'channels',
    async ({ offset, limit }: Page) => {
      const data = channels.slice(offset, offset + limit)
      return right({ data, paging: { ...noLinks, next: offset + limit < channels.length ? 'more' : '' } })
    },
    ({ id }) => id,
  )
  const { result } = drawList(() => useChannels({}))
  await vi.waitFor(() => expect(result.current.rows).toHaveLength(20))

  channels[19] = { id: 'c19', name: 'Renamed' }
  channels.unshift({ id: 'new', name: 'From a colleague' })
  result.current.fetchNext()
  await vi.waitFor(() => expect(result.current.rows).toHaveLength(30))
  expect(new Set(result.current.rows.map(({ id }) => id)).size).toBe(30)
  expect(result.current.rows[19]).toEqual({ id: 'c19', name: 'Renamed' })
})

test('refreshing a list after a failed reload shows its current rows', async () => {
  let rows = [{ id: 'kept' }, { id: 'deleted' }]
  let isBroken = false
  const useChannels = endlessList(
    'channels',
    repeating<Page, PageOfRows<{ id: string }>>(async () =>
      isBroken
        ? left(FetchErrorWithResponse.make({ code: 500, url: '' }))
        : right({ data: rows, paging: { ...noLinks, next: '' } }),
    ),
    ({ id }) => id,
  )
  const { client, result } = drawList(() => useChannels({}))
  await vi.waitFor(() => expect(result.current.rows).toHaveLength(2))

  rows = [{ id: 'kept' }]
  isBroken = true
  void client.invalidateQueries({ queryKey: useChannels.key })
  await vi.waitFor(() => expect(result.current.error).not.toBeNull())
  isBroken = false
  result.current.fetchNext()
  await vi.waitFor(() => expect(result.current.error).toBeNull())
  expect(result.current.rows).toEqual(rows)
})

test('a search loads all pages, even if their replies come before the list has rendered', async () => {
  const useChannels = endlessList(
    'channels',
    async ({ offset }: Page) => {
      const data = [{ id: `c${offset}` }]
      return right({ data, paging: { ...noLinks, next: offset < 100 ? 'more' : '' } })
    },
    ({ id }) => id,
  )
  const { result } = drawList(() => {
    const list = useChannels({})
    return { ...list, isReadingOn: useReadOn(list, true) }
  })
  await vi.waitFor(() => expect(result.current.rows).toHaveLength(6), 4000)
})
