import { expect, test } from 'vitest'

import type { ReferenceUsage } from '../../../shared/installers/control-reference.ts'
import { listLocalBuilds, makeQueries } from './local-builds.ts'

const ofTrack = (trackId: string): ReferenceUsage => ({ type: 'track', trackId })

function list(
  bindings: Record<string, { buildId: string; namespace?: string }>,
  references: readonly (readonly [ReferenceUsage, controlId: string, before?: string])[],
) {
  const mirror = (records: [string, object][]) => ({ data: new Map(records), getById: () => null })
  return listLocalBuilds({
    controlBindingTracker: mirror(
      Object.entries(bindings).map(([controlId, criteria]) => [
        controlId,
        { controlId, criteria: { gameId: 'comet', gameVersionId: '1.0', ...criteria } },
      ]),
    ),
    controlReferenceTracker: mirror(
      references.map(([referenceUsage, controlId, before = null], at) => [
        String(at),
        { referenceUsage, controlId, old: { controlId: before } },
      ]),
    ),
    smartBuildControlBindingTracker: mirror([]),
  } as never)
}

test('every installed build is listed once, with everything that uses it', () => {
  const builds = list({ old: { buildId: 'a' }, next: { buildId: 'b' }, idle: { buildId: 'c' } }, [
    [ofTrack('nightly'), 'next', 'old'],
    [ofTrack('stable'), 'old'],
    [{ type: 'individual-build', buildId: 'a' }, 'old'],
  ])
  expect(Object.entries(builds!).map(([controlId, { reference }]) => [controlId, reference])).toEqual([
    ['old', { trackIds: ['nightly', 'stable'], individualBuild: true }],
    ['next', { trackIds: ['nightly'], individualBuild: false }],
    ['idle', { trackIds: [], individualBuild: false }],
  ])
})

test('the backend is not asked for builds of another studio', () => {
  const builds = list({ ours: { buildId: 'a' }, theirs: { buildId: 'b', namespace: 'lagoon' } }, [
    [ofTrack('nightly'), 'ours'],
    [ofTrack('other'), 'theirs'],
  ])
  expect(Object.keys(builds!)).toEqual(['ours', 'theirs'])
  expect(makeQueries(builds, 'northlight')).toEqual({
    builds: [{ gameId: 'comet', buildId: 'a' }],
    versions: [{ gameId: 'comet', gameVersionId: '1.0' }],
    games: ['comet'],
    tracks: [{ gameId: 'comet', trackId: 'nightly' }],
  })
})
