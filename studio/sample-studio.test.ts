import { expect, test } from 'vitest'

import * as buildInfo from '../shared/api/build-info/operations.ts'
import * as channels from '../shared/api/channels/operations.ts'
import * as crashIssues from '../shared/api/crash-issues/operations.ts'
import * as feedback from '../shared/api/feedback/operations.ts'
import * as tracks from '../shared/api/tracks/operations.ts'
import * as versions from '../shared/api/versions/operations.ts'
import { isSmartBuild } from '../shared/api/builds/flags.ts'
import { isLeft } from '../shared/core/result.ts'
import type { Fetched } from '../shared/request/guards.ts'
import { fillSampleStudio } from './sample-studio.ts'
import { startStudio } from './studio.ts'

async function read<T>(reply: Promise<Fetched<T>>): Promise<T> {
  const result = await reply
  if (isLeft(result)) throw new Error(JSON.stringify(result.left))
  return result.right
}

test('the sample studio shows a game at work, and every build on its tracks can be installed', async () => {
  const studio = await startStudio()
  fillSampleStudio(studio)
  const { world } = studio
  const { namespace } = world
  const gameId = world.game('Comet').id
  const game = { apiParam: studio.apiParam(), namespace, gameId }

  const { data: found } = await read(versions.fetchGameVersions({ ...game, offset: 0, limit: 20 }))
  const builds = found.flatMap((version) => version.builds ?? [])
  expect(new Set(builds.map(({ platform_name }) => platform_name)).size).toBeGreaterThan(5)
  const { data: listed } = await read(channels.fetchChannelList(game))
  expect(new Set(listed.map(({ playtest }) => playtest?.state))).toContain('completed')
  const playtestId = listed.find(({ playtest }) => playtest?.state === 'completed')!.id
  expect((await read(feedback.fetchFeedbackList({ ...game, playtestId }))).data).toHaveLength(3)
  const { data: issues } = await read(crashIssues.fetchGameIssueList({ ...game, status: 'active' }))
  expect(issues.some(({ third_party_issue_key }) => third_party_issue_key !== '')).toBe(true)

  const { data: lines } = await read(tracks.fetchTrackList({ ...game, limit: 100 }))
  const heads = new Set(lines.map((track) => track.builds[0]!.build_id))
  const plain = builds.filter((build) => heads.has(build.id) && !isSmartBuild(build))
  for (const { id: version } of plain) {
    const of = { apiParam: game.apiParam, namespace, appId: gameId }
    const basic = await read(buildInfo.fetchBasicBuildInfoManifestByAppIdAndVersion({ ...of, version }))
    expect(basic.appSize).toBeGreaterThan(0)
  }
  await studio.stop()
})
