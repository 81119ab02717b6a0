import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { afterAll, beforeAll, expect, test } from 'vitest'

import { aiChannel } from '../../../shared/assistant/channels.ts'
import { ControlBindingChannels } from '../../../shared/installers/control-binding.ts'
import { fillSampleStudio } from '../../../studio/sample-studio.ts'
import { withIds } from '../../../studio/sample/addresses.ts'
import { hostPlatform } from '../../../studio/sample/platforms.ts'
import { startStudio } from '../../../studio/studio.ts'
import type { Studio } from '../../../studio/studio.ts'
import { memberNamed } from '../../../studio/world/world.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import type { TestHub } from '../../../test/harness/hub.ts'
import { signInAs } from '../../../test/harness/sign-in-as.ts'
import { DocumentationSearchToolDescription } from './documentation-tools.ts'
import { gatherPages, inBatches, noMorePages } from './gather.ts'
import { GetAllDiskUsageToolDescription } from './machine-tools.ts'
import type { ToolCall } from './tool.ts'

const page = (title: string, description: string) => ({
  title,
  description,
  docs_url: `https://docs.test/${title}`,
  content: `${title}: ${'read on, '.repeat(200)}`,
})
const documentation = [
  page('Upload a build', 'How to upload builds with the CLI'),
  page('Channels', 'Where a studio hands out builds'),
  page('Playtests', 'A build, some players and an evening'),
  page('Crashes', 'What went wrong'),
]

let libsDir: string
let studio: Studio
let hub: TestHub
beforeAll(async () => {
  libsDir = await mkdtemp(path.join(os.tmpdir(), 'libs-'))
  await mkdir(path.join(libsDir, 'docs-kelvo'))
  const siteMap = path.join(libsDir, 'docs-kelvo/kelvo-docs-site-map.json')
  await writeFile(siteMap, JSON.stringify(documentation))
  studio = await startStudio()
  fillSampleStudio(studio)
  hub = await startTestHub({ studio: { buildVars: studio.hubVars }, libsDir })
  await signInAs('Luis Ferreira', hub.hub, studio)
})
afterAll(async () => {
  await hub.stop()
  await studio.stop()
  await rm(libsDir, { recursive: true })
})

/** Runs a tool with the test command, and returns its result. */
async function call<Entry = Record<string, unknown>>(name: string, input: object = {}): Promise<Entry[]> {
  const finished = hub.page.hear(aiChannel.onFinish)
  const message = `/kelvo_test_tool\n\`\`\`${JSON.stringify({ name, input })}\`\`\``
  await hub.page.ask(aiChannel.sendPrompt, { message, context: null })
  const { content } = await finished.until()
  finished.stop()
  return JSON.parse(content.replaceAll('```', '')) as Entry[]
}

const idIn = (game: string, name: string) => withIds(studio.world, `{${game}}/{${name}}`).split('/')[1]!
const comet = () => ({ game_id: withIds(studio.world, '{Comet}') })
const harbor = () => ({ game_id: withIds(studio.world, '{Harbor Lights}') })
const some = (entry: object) => expect.arrayContaining([expect.objectContaining(entry)])

test('channels are listed with their tracks, their activity and their links', async () => {
  const id = idIn('Comet', 'Nightly')
  const route = `kelvo-hub://games/${comet().game_id}/channels/distribution/${id}`
  const nightly = { channelId: id, channelName: 'Nightly', memberCount: 3, channelRoute: route }
  expect(await call('get_channels', comet())).toEqual(some({ ...nightly, trackCount: 3 }))
  expect(await call('get_channel_activity', comet())).toEqual(some({ ...nightly, download_count: 0 }))

  const others = 'get_unsubscribed_channel_activities'
  expect(await call(others, comet())).toEqual(some({ channelName: 'Nightly', play_count: 0 }))
  studio.world.subscriptions.push({
    channel_id: id,
    user_id: memberNamed(studio.world, 'Luis Ferreira').userId,
  })
  expect(await call(others, comet())).not.toEqual(some({ channelName: 'Nightly' }))

  expect(await call('get_channels', { ...comet(), is_archived: true })).toEqual([
    expect.objectContaining({ channelRoute: expect.stringContaining('/distributionArchived/') }),
  ])
})

test('a channel is described with the builds of its tracks, a finished playtest with its results', async () => {
  const detail = (name: string) => call('get_channel_detail', { ...comet(), channel_id: idIn('Comet', name) })
  const headBuild = { build_name: 'Comet server 0.9.3', platform_name: 'linux-server' }
  expect(await detail('Nightly')).toMatchObject({
    metrics: { play_count: 0 },
    trackBuilds: some({ name: 'Server', build: expect.objectContaining(headBuild) }),
  })
  expect(await detail('First flight')).toMatchObject({
    trackBuilds: [
      {
        name: 'Desktop',
        report: { session_count: 5, crash_count: 4 },
        topIssue: { exception_message: 'Division by zero in Docking::Approach' },
      },
    ],
    feedback: some({ title: 'No sound in the hangar' }),
    playtestSummary: { sessionsSummary: 5, crashesSummary: 4, playtestStabilityRateSummary: 20 },
  })
  const upcoming = await detail('Friday playtest')
  expect(upcoming).toMatchObject({ trackBuilds: [{ name: 'Desktop', build_id: expect.any(String) }] })
  expect(upcoming).not.toHaveProperty('feedback')
})

test('versions and builds are listed with their sizes, newest first', async () => {
  const builds = await call<{ buildId: string; buildName: string }>('get_build_size_analysis', harbor())
  expect(builds.length).toBeGreaterThan(20)
  expect(builds).toEqual(
    some({ buildName: 'harbor-4821', versionName: '2.0.0', buildSize: expect.any(Number) }),
  )
  const [{ buildId, buildName }] = builds as [(typeof builds)[0]]
  expect(await call('get_build_detail', { ...harbor(), build_id: buildId })).toMatchObject({
    build_name: buildName,
  })
  const [version] = await call('get_versions', { ...harbor(), platform_ids: [3, 3, 7] })
  expect(version).toMatchObject({ version_string: '2.0.0' })
  expect(lastQuery('versions')).toMatchObject({ platformId: '3,7', platformFlag: '1' })
  expect(await call('get_version_detail', { ...harbor(), version_id: version!['id'] })).toEqual(version)
})

test('installed builds are searched among the newest of all games', async () => {
  const install = (game: string, build: string, installationDate: number) => {
    const row = studio.world.builds.find(({ id }) => id === idIn(game, build))!
    const criteria = {
      gameId: withIds(studio.world, `{${game}}`),
      gameVersionId: row.game_version_id,
      target: `${row.platform_name}::${row.platform_architecture}`,
      buildId: row.id,
      installationDate,
      base: { type: build.endsWith('smart') ? 'smartbuild' : 'buildinfo' },
    }
    const controlId = `${build} ${installationDate}`
    return hub.page.ask(ControlBindingChannels.add, { controlId, criteria })
  }
  await install('Comet', 'Comet 0.9.1', 1)
  for (let at = 2; at < 20; at++) await install('Harbor Lights', 'harbor-4821', at)
  await install('Comet', 'Comet 0.9.2', 20)
  await install('Comet', 'Comet 0.9.3 smart', 21)
  expect(await call('get_downloaded_builds', comet())).toMatchObject([
    {
      buildName: 'Comet 0.9.3 smart',
      buildSize: expect.any(Number),
      versionName: '0.9.3',
      installationDate: 21,
    },
    { buildName: 'Comet 0.9.2' },
  ])
})

test('crashes can be followed from the issue to the stack frame', async () => {
  const [issue] = await call('get_all_crash_issue_list', { ...comet(), platform_name: hostPlatform })
  expect(issue).toMatchObject({ crashes: 14, exception_message: expect.stringContaining('ACCESS_VIOLATION') })
  // Some models send null for optional values.
  const search = { search_keywords: 'violation', platform_name: null }
  const [event] = await call('get_all_crash_event_list', { ...comet(), ...search })
  const { gameId, issueId, ...query } = readRoute(event!['crash_route'])
  expect(query).toEqual({ eventId: event!['id'], versionId: idIn('Comet', '0.9.3') })
  const asked = { game_id: gameId, issue_id: issueId, event_id: query.eventId, version_id: query.versionId }
  const detail = await call('get_crash_detail', asked)
  expect(detail).toMatchObject({
    engine: 'unrealengine 5.6',
    stacktrace: expect.stringContaining('\nScene::Draw Scene.cpp:214\n'),
    crash_route: `${String(issue!['crash_route'])}?versionId=${query.versionId}&eventId=${query.eventId}`,
  })
})

function readRoute(route: unknown) {
  const { pathname, searchParams } = new URL(String(route))
  const [, gameId, , , issueId] = pathname.split('/')
  return { gameId, issueId, ...Object.fromEntries(searchParams) } as Record<
    'gameId' | 'issueId' | 'eventId' | 'versionId',
    string
  >
}

test('feedback is listed in every state, with a link to the web console', async () => {
  const [feedback] = await call('get_all_feedback_list', comet())
  expect(lastQuery('feedbacks')).toMatchObject({ status: 'all' })
  const { id, session_id, build_id, game_version_id: version_id } = feedback!
  const detail = await call('get_feedback_detail', {
    ...comet(),
    feedback_id: id,
    session_id,
    build_id,
    version_id,
  })
  expect(detail).toEqual(feedback)
  expect(detail).toMatchObject({
    feedback_url: [
      `${studio.baseUrl}/admin/games/${comet().game_id}/version/${version_id as string}`,
      `builds/${build_id as string}/sessions/${session_id as string}/issues/${id as string}`,
    ].join('/'),
  })
})

test('the tools describe the computer, the member and the hub', async () => {
  expect(await call('get_current_user')).toMatchObject({ displayName: 'Luis Ferreira' })
  expect(await call('get_app_version')).toEqual({ version: '1.11.0', productName: 'Kelvo Hub' })
  expect(await call('get_platforms')).toMatchObject({ data: some({ name: 'ps5', architecture: 'x64' }) })
  expect(await call('get_all_disk_usage')).toEqual(
    some({ usedPercentage: expect.stringMatching(/^\d+\.\d\d%$/) }),
  )
  const disks = {
    full: { diskPath: 'C:', free: 125, size: 500 },
    empty: { diskPath: 'D:', free: 0, size: 0 },
  }
  const asked = { input: {}, hub: { use: () => ({ getAllDiskUsage: async () => disks }) } }
  expect(await GetAllDiskUsageToolDescription.run(asked as unknown as ToolCall)).toMatchObject([
    { usedPercentage: '75.00%' },
    { usedPercentage: '0.00%' },
  ])
})

/** The query of the last request for such a list. */
const lastQuery = (list: string) =>
  studio.requests.findLast(({ path: asked }) => asked.endsWith(`/${list}`))!.query

test('a list covers the last thirty days unless the model names other times', async () => {
  const before = Date.now()
  await call('get_outdated_channels', { ...comet(), start_time: '', created_by: 'somebody' })
  const { startTime, endTime, ...query } = lastQuery('discovers')
  expect(Date.parse(endTime!)).toBeGreaterThanOrEqual(before)
  expect(Date.parse(endTime!) - Date.parse(startTime!)).toBe(30 * 86_400_000)
  expect(query).toEqual({ offset: '0', limit: '20', sortBy: 'updated_at:asc' })
  const end_time = '2026-01-01T00:00:00.000Z'
  await call('get_channels', { ...comet(), end_time, created_by: 'somebody' })
  expect(lastQuery('discovers')).toMatchObject({
    endTime: end_time,
    archived: 'false',
    createdBy: 'somebody',
  })
  expect(Date.parse(lastQuery('discovers')['startTime']!)).toBeGreaterThan(Date.parse(end_time))
})

test.each([
  ['Upload Build', ['Upload a build', 'Channels', 'Playtests']],
  ['crashes', ['Crashes']],
  ['a build,  players', ['Playtests', 'Upload a build', 'Channels']],
  ['', ['Upload a build', 'Channels', 'Playtests']],
  ['aliens', []],
])('the search for "%s" returns its pages in order', async (keywords, titles) => {
  const found = await call<{ docs_url: string; content_preview: string }>('search_documentations', {
    keywords,
  })
  expect(found.map(({ docs_url }) => docs_url.split('/').at(-1))).toEqual(titles)
  for (const { docs_url, content_preview } of found) {
    expect(content_preview).toHaveLength(1500)
    expect(await call('get_detail_documentation', { docs_url })).toHaveLength(
      documentation.find((known) => known.docs_url === docs_url)!.content.length,
    )
  }
})

test('the shipped documentation explains how a build gets to a new channel', async () => {
  const libs = { getLibsDirPath: () => path.join(import.meta.dirname, '../../../libs') }
  const asked = { hub: { libs }, input: { keywords: 'upload new build channel Kelvo CLI' } }
  const found = await DocumentationSearchToolDescription.run(asked as unknown as ToolCall)
  expect(found).toEqual(some({ content_preview: expect.stringMatching(/Kelvo CLI.+For a new channel/s) }))
})

test.each([
  ['two pages at most', [20, 20, 20], 'more', [0, 20]],
  ['no page after a short one', [19, 20], 'more', [0]],
  ['no page without a link to it', [20, 20], '', [0]],
  ['the rows from before a page that fails', [20, null], 'more', [0, 20]],
])('a list has %s', async (_what, lengths, next, offsets) => {
  const asked: number[] = []
  const rows = await gatherPages(async ({ offset }) => {
    asked.push(offset)
    const length = lengths[offset / 20]
    return length ? { data: Array<number>(length).fill(offset), paging: { next } } : noMorePages()
  })
  expect(asked).toEqual(offsets)
  expect(rows).toHaveLength(offsets.reduce((sum, offset) => sum + (lengths[offset / 20] ?? 0), 0))
})

test('items that fail are skipped, and the others keep their order', async () => {
  let [running, most] = [0, 0]
  const made = await inBatches(
    Array.from({ length: 25 }, (_, at) => at),
    async (at) => {
      most = Math.max(most, ++running)
      await new Promise(setImmediate)
      running -= 1
      if (at % 10 === 3) throw new Error('no')
      return at
    },
  )
  expect(most).toBe(10)
  expect(made).toEqual([0, 1, 2, 4, 5, 6, 7, 8, 9, 10, 11, 12, 14, 15, 16, 17, 18, 19, 20, 21, 22, 24])
})
