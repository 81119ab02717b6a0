import { expect, test, vi } from 'vitest'

import { FlagHelper } from '../../../shared/api/builds/flags.ts'
import type { BuildWithFlag } from '../../../shared/api/builds/records.ts'
import { APIAsyncParamContext } from '../../foundation/bridge/api-async-param.tsx'
import { act, renderHook } from '../../foundation/testing/render.tsx'
import { scriptBackend } from '../../page-shell/data/scripted-backend.ts'
import { sampleBuild, sampleVersion } from './testing/sample-rows.ts'
import { useVersionList } from './version-list.ts'

const status = (version: string) => ({ appId: 'g', version, status: 'AVAILABLE' })
const manifest = {
  id: 'smart',
  game_id: 'g',
  game_version_id: '1.1',
  namespace: 'n',
  hash: '',
  status: 1,
  size: 1,
  updated_at: '',
  created_at: '',
  default_launch_process: { entry_point: '', launch_argument: '' },
}

test('the list of versions grows page by page, with the statuses of all builds', async () => {
  const pageOf = (name: string, build: BuildWithFlag, next: string) => ({
    data: [sampleVersion(name, { builds: [build] })],
    paging: { first: '', last: '', previous: '', next },
    total_data: 2,
  })
  let isLost = true
  const { apiAsyncParam } = scriptBackend({
    '/versions': pageOf('1.0', sampleBuild('plain'), '/more'),
    '/more': () => (isLost ? 403 : pageOf('1.1', sampleBuild('smart', FlagHelper.hasSmartBuild), '')),
    '/smart': manifest,
    '/smart/status': { status: 1, launch_argument: '', status_string: 'BUILD_READY' },
    '/builds/g/status': (_url, body) => (body as { versions: string[] }).versions.map(status),
  })
  const { result } = renderHook(useVersionList, undefined, (node) => (
    <APIAsyncParamContext value={apiAsyncParam}>{node}</APIAsyncParamContext>
  ))
  const question = { namespace: 'n', gameId: 'g', offset: 0, limit: 20 }
  const names = () => result.current.data?.data.map(({ id }) => id)
  const fetchNext = () => act(() => result.current.fetchNext(question).then(() => {}))

  await act(() => result.current.fetchData(question).then(() => {}))
  expect(names()).toEqual(['1.0'])
  const printed = vi.spyOn(console, 'error').mockImplementation(() => {})
  await fetchNext()
  printed.mockRestore()
  expect([names(), result.current.error !== null]).toEqual([['1.0'], true])
  isLost = false
  await fetchNext()
  await fetchNext()
  expect(names()).toEqual(['1.0', '1.1'])
  expect(result.current.buildStatus).toMatchObject({
    builds: [{ id: 'plain' }, { id: 'smart' }],
    buildInfoStatusMap: new Map([['plain', 'AVAILABLE']]),
    smartBuildStatusMap: new Map([['smart', 1]]),
  })
})
