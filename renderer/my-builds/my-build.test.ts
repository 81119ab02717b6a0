import { expect, test } from 'vitest'

import { describeRow } from './my-build.ts'
import { makeSample } from './samples/samples.ts'
import type { Sample } from './samples/samples.ts'

/** What the row offers, in short. */
function read(sample: Omit<Sample, 'build'>): string {
  const face = describeRow(makeSample({ build: 'Nightly', ...sample }))
  return Object.entries(face)
    .flatMap(([name, holds]) => (holds ? name : []))
    .join(' ')
}

test.for<[sample: Omit<Sample, 'build'>, offers: string]>([
  [{}, 'canPlay hasMenu isSelectable'],
  [{ state: 'playing' }, 'isPlaying canPlay hasMenu'],
  [{ state: 'broken' }, 'canRepair hasMenu isSelectable'],
  [{ state: 'downloading' }, 'hasWork'],
  [{ state: 'verifying' }, 'hasWork'],
  [{ state: 'paused' }, 'hasWork'],
  [{ state: 'half repaired' }, 'hasWork'],
  // Its check waits for the installer, and it can be played meanwhile.
  [{ isSmart: true, isQueued: true }, 'canPlay hasMenu hasWork'],
  // What this machine cannot play can only go, and not while a devkit is served from its folder.
  [{ target: 'ps5::x64' }, 'hasUninstall isSelectable'],
  [{ target: 'ps5::x64', isOnConsole: true }, 'hasUninstall'],
  [{ state: 'away' }, 'hasUninstall'],
  [{ state: 'removing' }, ''],
  // Only the update that replaces it removes it.
  [{ isReplaced: true }, 'canPlay hasMenu'],
  [{ isReplaced: true, target: 'ps5::x64' }, ''],
])('%o: %s', ([sample, offers]) => {
  expect(read(sample)).toBe(offers)
})
