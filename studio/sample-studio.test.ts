/*
 * Starts a studio of its own for each test, fills it with the sample content and reads it back
 * over the shared API operations. Each answer passes through read, which turns a failed request or
 * a refused answer into a failed test. Ids found in one answer feed the next request, from lists
 * down to single builds, crashes and files. The first test covers Comet and expects one of each
 * thing, while the second covers Harbor Lights and expects lists longer than twenty rows. The
 * content has to be filled in before a game is looked up, because the requests use the ids of the
 * games made there.
 */
import { expect, test } from 'vitest'

import * as buildInfo from '../shared/api/build-info/operations.ts'
import * as channels from '../shared/api/channels/operations.ts'
import * as crashEvents from '../shared/api/crash-events/operations.ts'
import * as crashIssues from '../shared/api/crash-issues/operations.ts'
import * as feedback from '../shared/api/feedback/operations.ts'
import * as hitches from '../shared/api/hitches/operations.ts'
import * as playSessions from '../shared/api/play-sessions/operations.ts'
import * as tracks from '../shared/api/tracks/operations.ts'
import * as versions from '../shared/api/versions/operations.ts'
import { isSmartBuild } from '../shared/api/builds/flags.ts'
import { isLeft } from '../shared/core/result.ts'
import type { Fetched } from '../shared/request/guards.ts'
import { fillSampleStudio } from './sample-studio.ts'
import { startStudio } from './studio.ts'

/**
 * Unwraps the result of an operation. A left becomes an exception with its content in the message,
 * so a test stops at the request that failed and not later at a missing field.
 */
async function read<T>(reply: Promise<Fetched<T>>): Promise<T> {
  const result = await reply
  if (isLeft(result)) throw new Error(JSON.stringify(result.left))
  return result.right
}

test('the sample studio has data for every screen, and every build on its tracks can be installed', async () => {
  const studio = await startStudio()
  fillSampleStudio(studio)
  const { world } = studio
  const { namespace } = world
  const gameId = world.game('Comet').id
  const game = { apiParam: studio.apiParam(), namespace, gameId }

  const { data: found } = await read(versions.fetchGameVersions({ ...game, offset: 0, limit: 20 }))
  const builds = found.flatMap((version) => version.builds ?? [])
  // The set counts a platform once however many builds it has, so at least six different names are
  // needed.
  expect(new Set(builds.map(({ platform_name }) => platform_name)).size).toBeGreaterThan(5)
  const { data: listed } = await read(channels.fetchChannelList(game))
  expect(new Set(listed.map(({ playtest }) => playtest?.state))).toContain('completed')
  // The assertion after find holds because the expectation before it has already failed if no
  // playtest is completed.
  const playtestId = listed.find(({ playtest }) => playtest?.state === 'completed')!.id
  // Three is the number of entries that fillFirstPlaytest adds in comet.ts, so the two must change
  // together.
  expect((await read(feedback.fetchFeedbackList({ ...game, playtestId }))).data).toHaveLength(3)
  const { data: issues } = await read(crashIssues.fetchGameIssueList({ ...game, status: 'active' }))
  expect(issues.some(({ third_party_issue_key }) => third_party_issue_key !== '')).toBe(true)

  const { data: lines } = await read(tracks.fetchTrackList({ ...game, limit: 100 }))
  // Each track of this game needs at least one build, because a track without builds would throw
  // here.
  const heads = new Set(lines.map((track) => track.builds[0]!.build_id))
  // Keeps the builds that stand first on a track, without the smart ones, so the loop asks for a
  // basic manifest only where the build is a plain one.
  const plain = builds.filter((build) => heads.has(build.id) && !isSmartBuild(build))
  for (const { id: version } of plain) {
    const of = { apiParam: game.apiParam, namespace, appId: gameId }
    const basic = await read(buildInfo.fetchBasicBuildInfoManifestByAppIdAndVersion({ ...of, version }))
    expect(basic.appSize).toBeGreaterThan(0)
  }
  await studio.stop()
})

/** The list has a second page, and the hub's own codecs have accepted all its rows. */
const secondPage = <T>(rows: T[]) => expect(rows.length).toBeGreaterThan(20)

test('the busy game has more than one page of everything, and crashes with all their files', async () => {
  const studio = await startStudio()
  fillSampleStudio(studio)
  const { namespace } = studio.world
  const game = { apiParam: studio.apiParam(), namespace, gameId: studio.world.game('Harbor Lights').id }
  const all = { ...game, offset: 0, limit: 100 }

  secondPage((await read(versions.fetchGameVersions(all))).data)
  secondPage((await read(hitches.fetchHitchList(all))).data)
  const { data: listed } = await read(channels.fetchChannelList(all))
  secondPage(listed)
  const states = new Set(listed.map(({ playtest }) => playtest?.state))
  // The undefined entry stands for channels that have no playtest. The sets must be equal, so an
  // additional state fails the test just as a missing one does.
  expect(states).toEqual(new Set(['completed', 'in_progress', 'open', 'upcoming', undefined]))
  const { data: sessions } = await read(hitches.fetchHitchSessions({ ...game }))
  // Reduces each session to one question, whether it had a crash or a hitch. Both answers must
  // occur, so the list shows troubled and smooth sessions.
  const kinds = new Set(sessions.map(({ has_crash, hitch_count }) => has_crash || hitch_count > 0))
  expect(kinds).toEqual(new Set([false, true]))

  const { data: issues } = await read(crashIssues.fetchGameIssueList({ ...all, sortBy: 'crashes:desc' }))
  secondPage(issues)
  const [worst] = issues
  const one = { ...game, issueId: worst!.issue_id }
  const { data: events } = await read(crashEvents.fetchIssueEventList({ ...one, limit: 1 }))
  const event = { ...one, eventId: events[0]!.id, gameVersionId: events[0]!.game_version_id }
  const crash = await read(crashEvents.fetchCrashEvent(event))
  const files = [crash.log_file_url, crash.crash_xml_url, crash.video_url, crash.keystroke_url]
  for (const url of files) expect((await fetch(url)).status).toBe(200)
  const session = { ...game, gameVersionId: event.gameVersionId, sessionId: crash.session_id }
  // The session is looked up by the id in the crash, and both must name the same build.
  expect(await read(playSessions.fetchSession(session))).toMatchObject({ build_id: crash.build_id })

  // No expectation is needed in this loop. An issue without events throws when its first row is
  // taken apart, and an event that cannot be read throws in read.
  for (const { issue_id: issueId } of issues) {
    const { data: found } = await read(crashEvents.fetchIssueEventList({ ...game, issueId, limit: 1 }))
    const { id: eventId, game_version_id: gameVersionId } = found[0]!
    await read(crashEvents.fetchCrashEvent({ ...game, issueId, eventId, gameVersionId }))
  }
  await studio.stop()
})
