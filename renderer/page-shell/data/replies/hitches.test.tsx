/*
 * Tests the two hooks that look at a single session against a scripted backend instead of a real
 * one. `ask` renders a hook with its own query client and gives back `answer`, which waits for
 * data, and `asked`, the list of requests sent. The first test plays a list that shifts while its
 * pages load, the second a search that finds more than the wanted session.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'

import { makeQueryClient } from '../../../foundation/backend/query-client.ts'
import { renderHook } from '../../../foundation/testing/render.tsx'
import { scriptBackend } from '../scripted-backend.ts'
import type { ScriptedReply } from '../scripted-backend.ts'
import { useHitchesOfSession, useHitchSession } from './hitches.ts'

const texts = (names: string) => Object.fromEntries(names.split(' ').map((name) => [name, '']))
const paging = texts('first last previous next')

/**
 * Only the id differs between hitches, because duplicates are recognised by it.
 */
const hitch = (id: number) => ({
  ...texts('session_id game_id version_id level_name video_key occurred_at'),
  id: String(id),
  duration_ms: 1,
  avg_fps: 1,
  min_fps: 1,
})

/** A new hitch arrives with each request, which shifts the last one of a page to the next page. */
const manyHitches: ScriptedReply = ({ searchParams }) => {
  // `offset / limit` is the number of earlier pages, and each of them shifts the rows by one. With
  // 200 rows per page, the ids are 0 to 199, then 199 to 398, then 398 to 447.
  const [offset, limit] = [Number(searchParams.get('offset')), Number(searchParams.get('limit'))]
  const length = Math.min(limit, 450 - offset)
  const data = Array.from({ length }, (_, at) => hitch(offset - offset / limit + at))
  return { data, paging: { ...paging, next: length === limit ? `?offset=${offset + limit}` : '' } }
}

function ask(useHook: typeof useHitchesOfSession | typeof useHitchSession, reply: ScriptedReply) {
  const { apiAsyncParam, asked } = scriptBackend({ '/hitches': reply })
  const client = makeQueryClient()
  const question = { namespace: 'n', gameId: 'g', sessionId: 'long', apiAsyncParam }
  const { result } = renderHook(
    () => useHook(question),
    undefined,
    (node) => <QueryClientProvider client={client}>{node}</QueryClientProvider>,
  )
  // `waitFor` repeats the check until it passes. Undefined means still loading, while null counts
  // as defined and is returned as an answer.
  const answer = () =>
    vi.waitFor(() => {
      expect(result.current.data).toBeDefined()
      return result.current.data
    })
  return { answer, asked }
}

test('all hitches of a long session are loaded without duplicates, and a session without hitches gives null', async () => {
  const { answer, asked } = ask(useHitchesOfSession, manyHitches)
  // The three pages have 200, 200 and 50 rows. Ids 199 and 398 come twice, which leaves 448 of
  // 450.
  expect(await answer()).toHaveLength(448)
  expect(asked).toHaveLength(3)
  expect(await ask(useHitchesOfSession, 404).answer()).toBeNull()
})

test('a session is found only by its exact id', async () => {
  const row = (id: string) => ({
    ...texts('user_name gpu_name build_id version build_name started_at'),
    id,
    duration_seconds: 1,
    hitch_count: 1,
    has_crash: false,
  })
  // The wrong session comes first, so taking the first match of the search would fail here.
  const both = { data: [row('longer'), row('long')], paging }
  expect(await ask(useHitchSession, both).answer()).toMatchObject({ id: 'long' })
  expect(await ask(useHitchSession, { data: [row('longer')], paging }).answer()).toBeNull()
})
