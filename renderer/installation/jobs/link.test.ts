import { expect, test, vi } from 'vitest'

import { makeKnown } from '../samples/make-known.ts'
import { makeStandInEngine } from '../samples/stand-in-engine.ts'
import type { CardTools } from './card-jobs.ts'
import { followLink } from './link.tsx'

test.each([
  ['stays until the build is here', 'D:\\builds', true, false],
  ['has nothing more to do where another machine plays it', 'D:\\builds', false, true],
  ['is done with when the member wants no download', null, true, true],
])('a link that asks to play a build %s', async (_, folder, canRunHere, isDropped) => {
  const { engine } = makeStandInEngine()
  const dropLink = vi.fn()
  const tools = {
    known: { ...makeKnown({ track: 'Desktop' }), canRunHere },
    engine,
    dropLink,
    ask: async () => folder,
    storage: { clearByTrackId() {} },
  }
  await followLink('install', 'play').run(tools as unknown as CardTools)
  expect(dropLink).toHaveBeenCalledTimes(isDropped ? 1 : 0)
})
