import { expect, test, vi } from 'vitest'

import { act, renderHook } from '../../foundation/testing/render.tsx'
import { scriptBackend } from '../../page-shell/data/scripted-backend.ts'
import { useVersionPersistedMapSubscription, VersionPersistedMapHelper } from './persisted-maps.ts'
import { sampleVersion } from './testing/sample-rows.ts'

test('a list only requests records that it has not shown before, and does not render without changes', async () => {
  const names: Record<string, string> = { a: '1.0', b: '1.1', c: '1.2' }
  const replies = Object.keys(names).map(
    (id) => [`/${id}`, () => sampleVersion(id, { version_string: names[id]! })] as const,
  )
  const { apiAsyncParam, asked } = scriptBackend(Object.fromEntries(replies))
  const map = VersionPersistedMapHelper.make({ apiAsyncParam, namespace: 'n' })
  const query = (gameVersionId: string) => ({ gameId: 'g', gameVersionId })
  const showOf = (...ids: string[]) => ids.map(query)
  const useShown = (queries: ReturnType<typeof showOf>) => useVersionPersistedMapSubscription(map, queries)

  const { result, rerender } = renderHook(useShown, showOf('a', 'b'))
  const shows = (id: string) => act(() => vi.waitFor(() => expect(map.get(query(id))).not.toBeNull()))
  await shows('a')
  await shows('b')
  rerender(showOf('b', 'a'))
  expect(asked).toHaveLength(2)
  rerender(showOf('a', 'b', 'c'))
  await shows('c')
  expect(asked).toHaveLength(3)

  const readAgain = (...ids: string[]) => act(() => map.fetch(showOf(...ids)).then(() => {}))
  const before = result.count
  await readAgain('a', 'b', 'c')
  expect(result.count).toBe(before)
  names['b'] = '2.0'
  await readAgain('b')
  expect(result.count).toBe(before + 1)
  expect(result.current?.get(query('b'))).toMatchObject({ right: { version_string: '2.0' } })
})
