import { expect, test } from 'vitest'

import { arrangeBuilds, noFilters } from './arrange-builds.ts'
import type { MyBuildsFilters } from './arrange-builds.ts'
import { makeSample } from './samples/samples.ts'

const builds = [
  makeSample({ build: 'Delta', sizeGB: 3, installedAt: '2027-01-02', platformId: 7, target: 'ps5::x64' }),
  makeSample({ build: 'alpha', sizeGB: 9, installedAt: '2027-01-04', isSmart: true, isQueued: true }),
  makeSample({ build: 'Charlie', sizeGB: 1, installedAt: '2027-01-01', state: 'downloading' }),
  makeSample({ build: 'bravo', sizeGB: 5, installedAt: '2027-01-03' }),
]

test.for<[filters: Partial<MyBuildsFilters>, names: string]>([
  [{}, 'alpha bravo Delta Charlie'],
  [{ sort: 'buildName' }, 'alpha bravo Charlie Delta'],
  [{ sort: 'largestSize' }, 'alpha bravo Delta Charlie'],
  [{ sort: 'smallestSize' }, 'Charlie Delta bravo alpha'],
  // Within both groups the builds keep their order.
  [{ sort: 'inQueue' }, 'alpha Delta Charlie bravo'],
  [{ sort: 'downloading' }, 'Charlie Delta alpha bravo'],
  [{ sort: 'readyToPlay' }, 'alpha bravo Delta Charlie'],
  [{ search: 'L' }, 'alpha Delta Charlie'],
  [{ search: 'nothing' }, ''],
  [{ platforms: new Set([7]) }, 'Delta'],
  [{ platforms: new Set() }, ''],
])('the list with the choice %o shows %s', ([filters, names]) => {
  const shown = arrangeBuilds(builds, { ...noFilters, ...filters })
  expect(shown.map(({ build }) => build.build_name).join(' ')).toBe(names)
})
