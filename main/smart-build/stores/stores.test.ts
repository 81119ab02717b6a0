import { expect, test } from 'vitest'

import { SmartBuildControlBindingCodec } from '../../../shared/installers/smart-build-stores.ts'
import type { SmartBuildControlBinding } from '../../../shared/installers/smart-build-stores.ts'
import { SmartBuildControlBindingMapHelper } from './control-bindings.ts'

const binding = (id: string, changes: Partial<SmartBuildControlBinding> = {}): SmartBuildControlBinding => ({
  id,
  track: null,
  pathStaging: '/games',
  downloaded: true,
  staged: true,
  broken: false,
  gameId: 'comet',
  gameVersionId: '1',
  buildId: id,
  buildName: '',
  operationId: null,
  target: 'windows::x64',
  latestDownloadDate: 0,
  progress: null,
  paused: false,
  ...changes,
})

test('an empty game or version in a filter is ignored, but an empty build is not', () => {
  const map = SmartBuildControlBindingMapHelper.make()
  map.import([binding('a'), binding('b', { gameVersionId: '2' }), binding('c', { buildId: '' })])
  const ids = (filter: Parameters<typeof map.listByProps>[0]) => map.listByProps(filter).map(({ id }) => id)
  expect(ids({ gameId: null })).toEqual(['a', 'b', 'c'])
  expect(ids({ gameId: '', gameVersionId: '2' })).toEqual(['b'])
  expect(ids({ gameId: 'comet', buildId: '' })).toEqual(['c'])
  expect(ids({ gameId: 'other' })).toEqual([])
  expect(SmartBuildControlBindingCodec.is(map.getById('a'))).toBe(true)
})
