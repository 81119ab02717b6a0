import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import { FlagHelper } from '../../../shared/api/builds/flags.ts'
import { shortenPauses } from '../../page-shell/testing/screen-test.tsx'
import { patience, startUploads } from '../testing/upload-desk-test.ts'

beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))

/** Starts an upload whose files are still being sent, while its track already delivers the build. */
async function startUnderWay(how: 'to a new track' | 'to a known track' = 'to a known track') {
  const uploads = await startUploads()
  const { studio, tool, openPage, input, channel, build } = uploads
  const [first, second] = [build({ name: 'First' }), build({ name: 'Second' })]
  const desktop = channel.track(how === 'to a new track' ? 'Other' : 'Desktop', first, second)
  await tool.order({ command: 'upload', afterFiles: 1, end: 'waits' })
  const change =
    how === 'to a new track'
      ? {}
      : { channelDirective: { type: 'existing', data: desktop.row } as const, buildNameString: 'Own' }
  const task = openPage().start(input(change))!
  await vi.waitFor(() => expect(task.read().stage).toBe('_4_binaryUploadReadinessAwait'), patience)
  const own = studio.world.builds.at(-1)!
  const heads = () => desktop.row.builds.map(({ build_id }) => build_id)
  return { ...uploads, first, second, desktop, task, own, heads }
}

test('cancelling an upload keeps what colleagues have added beside it', async () => {
  const { studio, comet, first, task, own, track, versions } = await startUnderWay('to a new track')
  // No track delivers this build, so the studio would delete it together with its version.
  const theirs = comet.version('2.0').build({ platform: 'linux', name: 'Theirs' })
  track('Desktop')!.builds.unshift({ build_id: first.id, track_id: '', time: studio.world.time() })
  task.cancel()
  expect(await task.ended).toEqual({ kind: 'CANCELLED', remains: 'nothing' })
  expect(versions()).toEqual(['1.0', '2.0'])
  expect(studio.world.builds).not.toContain(own)
  expect(studio.world.builds).toContain(theirs.row)
  expect(track('Desktop')!.builds[0]!.build_id).toBe(first.id)
})

function passAnHour(): void {
  const { now } = Date
  const spy = vi.spyOn(Date, 'now').mockImplementation(() => now() + 3_600_000)
  onTestFinished(() => spy.mockRestore())
}

test('a version that a colleague creates after a lost answer stays', async () => {
  const { studio, openPage, input, comet, versions, noneIsKept } = await startUploads()
  shortenPauses()
  const heal = studio.faults.every('POST *versions', { drop: true })
  expect(await openPage().start(input())!.ended).toMatchObject({ kind: 'CREATE_GAME_VERSION_FAILED' })
  heal()
  comet.version('2.0')
  await noneIsKept()
  expect(versions()).toEqual(['2.0'])
})

test('the next start of the hub keeps a version that a colleague has created since', async () => {
  const { studio, openPage, input, comet, versions, noneIsKept } = await startUploads()
  const page = openPage({ atRequest: 2, isSent: false })
  page.start(input())
  await page.hasEnded
  expect(studio.requests.at(-1)).toMatchObject({ method: 'GET', path: expect.stringMatching(/versions$/) })
  comet.version('2.0')
  passAnHour()
  await openPage().resume()
  await noneIsKept()
  expect(versions()).toEqual(['2.0'])
})

test.each(['is cancelled', 'arrives'])(
  'a track that a colleague creates after a lost answer stays as it is when the upload %s',
  async (end) => {
    const { studio, tool, sign, giveSign, openPage, input, channel, build } = await startUploads()
    shortenPauses()
    const heal = studio.faults.every('POST *tracks', { drop: true })
    await tool.order({ command: 'upload', afterFiles: 1, until: sign })
    const task = openPage().start(input())!
    await vi.waitFor(() => expect(task.read().failure?.kind).toBe('HEAD_NOT_SET'), patience)
    heal()
    const { row } = channel.track('Desktop', ...(end === 'arrives' ? [build({ name: 'Theirs' })] : []))
    const before = structuredClone(row)
    passAnHour()
    if (end === 'arrives') await giveSign()
    else task.cancel()
    expect((await task.ended)?.kind).toBe(end === 'arrives' ? 'HEAD_NOT_SET' : 'CANCELLED')
    expect(studio.world.tracks).toEqual([before])
  },
)

test('a track whose previous build was deleted gets the one before it', async () => {
  const { studio, desktop, first, second, task, heads } = await startUnderWay()
  // The studio still lists the deleted build in the track's history.
  studio.world.builds = studio.world.builds.filter(({ id }) => id !== second.id)
  task.cancel()
  expect(await task.ended).toEqual({ kind: 'CANCELLED', remains: 'nothing' })
  expect([heads()[0], desktop.row.builds.length]).toEqual([first.id, 3])
})

test('no track keeps delivering a cancelled build, not even one to which it was copied', async () => {
  const { studio, channel, second, own, task, heads } = await startUnderWay()
  const copy = channel.track('Copy')
  copy.add({ id: own.id, row: own } as never)
  shortenPauses()
  studio.faults.next('GET */tracks', { status: 401 }, 4)
  task.cancel()
  expect(await task.ended).toEqual({ kind: 'CANCELLED', remains: 'everything' })
  await vi.waitFor(() => expect(studio.world.builds).not.toContain(own), patience)
  expect([heads()[0], copy.row.builds[0]!.build_id]).toEqual([second.id, second.id])
})

test('a build that somebody is uploading refuses other files, and the kind of an empty build is read again', async () => {
  const { studio, openPage, input, build } = await startUploads()
  const coming = build({ empty: true, content: { state: 'UPLOADING' } })
  const page = openPage()
  const refused = await page.start(input({ existingBuild: coming.row }))!.ended
  expect([refused, coming.content.state]).toEqual([{ kind: 'BUILD_IS_COMING' }, 'UPLOADING'])

  const empty = build({ empty: true })
  const known = { ...empty.row }
  empty.row.flag |= FlagHelper.hasSmartBuild
  const task = page.start(input({ existingBuild: known, uploadBackendType: 'buildinfo' }))!
  expect(await task.ended).toBeNull()
  expect(studio.world.contents.get(empty.id)?.state).toBe('AVAILABLE')
})

test('cancelling an upload keeps the files of a build that a colleague has just completed', async () => {
  const { studio, tool, openPage, input, channel, build } = await startUploads()
  const empty = build({ smart: true, empty: true })
  const { row } = channel.track('Desktop', empty)
  await tool.order({ command: 'upload', afterFiles: 1, end: 'waits' })
  const directive = { type: 'existing', data: row } as const
  const task = openPage().start(input({ channelDirective: directive, existingBuild: empty.row }))!
  await vi.waitFor(() => expect(task.read().stage).toBe('_4_binaryUploadReadinessAwait'), patience)
  await vi.waitFor(() => expect(studio.world.contents.get(empty.id)?.state).toBe('UPLOADING'), patience)
  studio.world.contents.get(empty.id)!.state = 'AVAILABLE'
  task.cancel()
  await task.ended
  expect(studio.world.contents.get(empty.id)?.state).toBe('AVAILABLE')
})

test('the studio may take hours to process the files, also after the page reloads', async () => {
  const { studio, openPage, input, waits, track } = await startUploads({ speed: 5000 })
  const stop = studio.faults.every('GET */builds/*/status', {
    status: 200,
    body: { status: 0, launch_argument: '', status_string: 'BUILD_UPLOADING' },
  })
  const task = openPage().start(input())!
  await vi.waitFor(() => expect(task.read().areSent).toBe(true), patience)
  const next = openPage()
  await next.resume()
  const seen = waits.length
  await vi.waitFor(() => expect(waits.length - seen).toBeGreaterThan(100), patience)
  expect(next.isAnyRunning()).toBe(true)
  stop()
  await vi.waitFor(() => expect(next.isAnyRunning()).toBe(false), patience)
  expect(await task.ended).toBeNull()
  expect(track('Desktop')!.builds).toHaveLength(1)
})

test('two versions without a name can be created in the same second', async () => {
  const { openPage, input, versions } = await startUploads()
  vi.spyOn(Date, 'now').mockReturnValue(Date.UTC(2027, 0, 1, 16, 28, 26))
  const page = openPage()
  const tasks = ['One', 'Two'].map((name) => {
    const channelDirective = { ...input().channelDirective, name } as const
    return page.start(input({ versionString: ' ', channelDirective } as never))!
  })
  expect(await Promise.all(tasks.map(({ ended }) => ended))).toEqual([null, null])
  expect(versions().map((name) => name.slice(-2))).toEqual(['26', '27'])
})
