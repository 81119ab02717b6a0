import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { systemClock as clock } from '../../../../shared/core/clock.ts'
import { scriptBackend } from '../../../page-shell/data/scripted-backend.ts'
import type { UploadTarget } from '../upload-records.ts'
import { waitForBuildStatusAvailable } from './files.ts'
import { takeBackUnlessThere } from './take-back.ts'

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const target: UploadTarget = {
  namespace: 'n',
  gameId: 'g',
  type: 'smartbuild',
  buildId: 'b',
  versionId: 'v',
  made: 'version and build',
}
const READY = { status: 1, launch_argument: '', status_string: 'BUILD_READY' }

async function settle<T>(call: Promise<T>): Promise<T> {
  await vi.runAllTimersAsync()
  return call
}

/** Longer than a request is retried, and longer than the patience for the last files. */
const OUTAGE_MS = 300_000

test.each([
  ['has its files after an outage', 60_000, OUTAGE_MS, READY, 'there'],
  ['has no files after an outage', 60_000, OUTAGE_MS, 404, 'missing'],
  ['may have its files while the studio does not answer', 0, OUTAGE_MS, READY, null],
  ['has no files', 0, 0, 404, 'missing'],
])('a build %s', async (_, patienceMs, outageMs, reply, expected) => {
  const end = clock.now() + outageMs
  const { apiAsyncParam } = scriptBackend({ '/b/status': () => (clock.now() < end ? 503 : reply) })
  const waiting = waitForBuildStatusAvailable({ apiAsyncParam, ...target }, { patienceMs, clock })
  expect(await settle(waiting)).toBe(expected)
})

test.each([
  ['stays while it is unknown whether it is complete', 503, 'everything', 0],
  ['stays when it is complete', READY, 'nothing', 0],
  ['is removed when it has no files', 404, 'nothing', 1],
])('the build of a failed upload %s', async (_, status, remains, removals) => {
  const { apiAsyncParam, asked } = scriptBackend({ '/b/status': status, '/versions/v': {} })
  const upload = { uploadId: null, target, track: { is: 'refused', trackId: null } } as const
  expect(await settle(takeBackUnlessThere(upload, { apiAsyncParam, clock }))).toBe(remains)
  expect(asked.filter((request) => request.startsWith('DELETE'))).toHaveLength(removals)
})
