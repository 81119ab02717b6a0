import { expect, test, vi } from 'vitest'

import { makeKnown } from '../samples/make-known.ts'
import { makeStandInEngine } from '../samples/stand-in-engine.ts'
import type { CardTools } from './card-jobs.ts'
import { followLink } from './link.tsx'

test.each([
  ['stays until the build is installed', 'D:\\builds', true, false],
  ['is done at once if the build does not run on this machine', 'D:\\builds', false, true],
  ['is dropped when the member cancels the download', null, true, true],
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
