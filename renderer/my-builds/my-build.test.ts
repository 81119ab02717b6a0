import { expect, test } from 'vitest'

import { describeRow } from './my-build.ts'
import { makeSample } from './samples/samples.ts'
import type { MyBuildSample } from './samples/samples.ts'

/** The names of everything that the row offers. */
function read(sample: Omit<MyBuildSample, 'build'>): string {
  const face = describeRow(makeSample({ build: 'Nightly', ...sample }))
  return Object.entries(face)
    .flatMap(([name, holds]) => (holds ? name : []))
    .join(' ')
}

test.for<[sample: Omit<MyBuildSample, 'build'>, offers: string]>([
  [{}, 'canPlay hasMenu isSelectable'],
  [{ state: 'playing' }, 'isPlaying canPlay hasMenu'],
  [{ state: 'broken' }, 'canRepair hasMenu isSelectable'],
  [{ state: 'downloading' }, 'hasWork'],
  [{ state: 'verifying' }, 'hasWork'],
  [{ state: 'paused' }, 'hasWork'],
  [{ state: 'half repaired' }, 'hasWork'],
  // The check is queued, and the build can be played in the meantime.
  [{ isSmart: true, isQueued: true }, 'canPlay hasMenu hasWork'],
  // A build for another platform can only be uninstalled, but not while a devkit uses its folder.
  [{ target: 'ps5::x64' }, 'hasUninstall isSelectable'],
  [{ target: 'ps5::x64', isOnConsole: true }, 'hasUninstall'],
  [{ state: 'away' }, 'hasUninstall'],
  [{ state: 'removing' }, ''],
  // The update removes this build by itself, so it can't be uninstalled here.
  [{ isReplaced: true }, 'canPlay hasMenu'],
  [{ isReplaced: true, target: 'ps5::x64' }, ''],
])('the row of a build with %o offers: %s', ([sample, offers]) => {
  expect(read(sample)).toBe(offers)
})
