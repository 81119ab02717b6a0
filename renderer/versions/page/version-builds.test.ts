import { expect, onTestFinished, test } from 'vitest'

import { isRight } from '../../../shared/core/result.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { startStudio } from '../../../studio/studio.ts'
import { admitPage } from '../../foundation/testing/main-process.ts'
import { readBuilds } from './version-builds.ts'

async function startVersion() {
  const studio = await startStudio()
  onTestFinished(() => studio.stop())
  admitPage(studio)
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const version = comet.version('0.9')
  const { urls } = studio.apiParam()
  const asked = {
    apiAsyncParam: APIAsyncParam.provideBaseUrlAndSession({ urls, session: studio.signIn(ada) }),
    namespace: studio.world.namespace,
    gameId: comet.id,
    version: { id: version.id, version_string: '0.9' },
  }
  let known: Parameters<typeof readBuilds>[1]['known'] = new Map()
  /** Polls once. Returns what the page shows then, and the number of requests. */
  async function pass() {
    const before = studio.requests.length
    const read = await readBuilds(asked, { known })
    if (!isRight(read)) throw new Error('The builds could not be read.')
    known = read.right
    const builds = [...known.values()].map(
      ({ build, buildInfoBasicStatusPair: plain, smartBuildManifest: smart, isUnread }) =>
        `${build.build_name} ${plain?.basic || smart ? 'has' : isUnread ? 'may have' : 'lacks'} files`,
    )
    return { builds, requests: studio.requests.length - before }
  }
  return { studio, version, pass }
}

test('each poll reads the list and the statuses, and files only of new builds', async () => {
  const { studio, version, pass } = await startVersion()
  for (let at = 1; at <= 3; at++) version.build({ platform: 'windows', name: `plain ${at}` })
  const gone = version.build({ platform: 'ps5', name: 'smart', smart: true })
  const first = await pass()
  expect(first.builds.toSorted()).toEqual([
    'plain 1 has files',
    'plain 2 has files',
    'plain 3 has files',
    'smart has files',
  ])
  // A smart build's status takes a request of its own.
  expect(first.requests).toBe(2 + 3 + 2)
  expect(await pass()).toEqual({ ...first, requests: 2 })

  version.build({ platform: 'linux', name: 'late' })
  studio.world.builds.splice(studio.world.builds.indexOf(gone.row), 1)
  // A deleted build stays on the page while the member is looking at it.
  expect(await pass()).toEqual({ builds: [...first.builds, 'late has files'], requests: 3 })
})

test('a build whose files cannot be read does not hide the others, and is read again', async () => {
  const { studio, version, pass } = await startVersion()
  version.build({ platform: 'windows', name: 'one' })
  studio.faults.next('GET */basic', { status: 400 })
  expect((await pass()).builds).toEqual(['one lacks files'])
  expect((await pass()).builds).toEqual(['one has files'])
  version.build({ platform: 'windows', name: 'two', smart: true })
  studio.faults.next('GET /build/*/status', { status: 400 })
  expect((await pass()).builds).toEqual(['one has files', 'two may have files'])
  expect((await pass()).builds).toEqual(['one has files', 'two has files'])
})
