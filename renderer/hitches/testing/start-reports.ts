import { generatePath } from 'react-router'
import { expect, vi } from 'vitest'

import type { Hitch } from '../../../shared/api/hitches/records.ts'
import { tenantOf } from '../../../studio/services/tenant-manager.ts'
import { addHitch } from '../../../studio/world/hitches.ts'
import { addPlaySession } from '../../../studio/world/play-sessions.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import type { screen } from '../../page-shell/testing/screen-test.tsx'
import { hitches } from '../hitches.tsx'

/** Starts a test with a game that reports hitches, and a member who may see them. */
export async function startReports() {
  const { studio, open } = await startScreenTest()
  const { world } = studio
  tenantOf(world).defaultUserFlags = { kelvo_hitch_reporter: true }
  const ada = world.member('Ada Brandt', 'admin')
  const comet = world.game('Comet')
  const { row: build } = comet.build()
  const calls = `games/${comet.id}/`
  return {
    studio,
    play: () => addPlaySession(world, build, ada),
    /** Adds a hitch. Without a `session_id`, it gets a new play session. */
    drop: (fields: Partial<Hitch>) => addHitch(world, comet.id, build, fields),
    openAt: (path: string, ids: Record<string, string> = {}): Promise<typeof screen> =>
      open(hitches, { as: ada, at: generatePath(path, { gameId: comet.id, ...ids }) }),
    /** Checks the query of the last request to this path. */
    asks: (path: string, question: Record<string, unknown>) =>
      vi.waitFor(() => {
        const last = studio.requests.findLast((request) => request.path.endsWith(calls + path))
        expect(last?.query).toEqual(question)
      }),
    /** The pattern of a call, for `studio.faults`. */
    callTo: (path: string) => `GET *${calls}${path}`,
  }
}
