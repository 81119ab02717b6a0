import { expect, test } from 'vitest'

import type { DownloadState, DownloadStateTree } from '../../../shared/installers/download-state.ts'
import type { SmartBuildState } from '../../../shared/installers/smart-build-channels.ts'
import type { SmartBuildControlBinding } from '../../../shared/installers/smart-build-stores.ts'
import { buildStateOf, plainBuildStateOf } from './build-state.ts'
import type { BuildState } from './build-state.ts'

test.each<[known: Partial<SmartBuildControlBinding>, doing: Partial<SmartBuildState>, state: BuildState]>([
  [{}, { onqueue: true }, 'waiting'],
  [{ paused: true }, { onqueue: true }, 'waiting'],
  [{}, { downloading: true }, 'downloading'],
  [{ paused: true }, {}, 'paused'],
  [{ downloaded: true }, {}, 'cut off'],
  // The build can be played while its verification is queued.
  [{ staged: true }, { onqueue: true }, 'ready'],
  [{ staged: true }, { isRunning: true }, 'playing'],
  // The first of two sessions has ended.
  [{ staged: true }, { isRunningMultiInstance: true }, 'playing'],
  [{ staged: true, broken: true }, {}, 'broken'],
  [{ staged: true, broken: true }, { repair: true }, 'repairing'],
])('a smart build with %o, doing %o, is %s', (known, doing, state) => {
  const smartBinding = known as SmartBuildControlBinding
  expect(buildStateOf({ tree: null, smartBinding, smartState: doing as SmartBuildState })).toBe(state)
})

const withStatus = (status: string, doing: Partial<DownloadState> = {}) => ({
  control: {},
  progressShortSummary: { status },
  ...doing,
})

test.each<[own: object, state: BuildState]>([
  [{}, 'absent'],
  [{ control: {} }, 'away'],
  [withStatus('installed'), 'ready'],
  [withStatus('installed', { isRunning: true }), 'playing'],
  [withStatus('installed', { isRunningMultiInstance: true }), 'playing'],
  [withStatus('installing'), 'paused'],
  [withStatus('installing', { installing: true }), 'downloading'],
  [withStatus('repairing', { installing: true }), 'repairing'],
  // The game may still be running during a repair.
  [withStatus('repairing', { isRunning: true }), 'half repaired'],
  [withStatus('broken', { verifying: true }), 'verifying'],
  [withStatus('removing'), 'half removed'],
  [withStatus('removing', { uninstalling: true }), 'removing'],
])('a plain build with %o is %s', (own, state) => {
  expect(plainBuildStateOf({ own } as DownloadStateTree)).toBe(state)
})
