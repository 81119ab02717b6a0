import { beforeEach, expect, test, vi } from 'vitest'

import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
import { anything } from '../../../shared/core/codec.ts'
import { left } from '../../../shared/core/result.ts'
import { commonUploadManagerProxy } from '../../foundation/proxies/proxies.ts'
import { keptByMember } from '../../foundation/state/state.ts'
import { shortenPauses } from '../../page-shell/testing/screen-test.tsx'
import { FILES, patience, startUploads } from '../testing/upload-desk-test.ts'
import type { UploadDesk } from './upload-desk.ts'
import type { BegunUpload, UploadKind } from './upload-records.ts'

type Uploads = Awaited<ReturnType<typeof startUploads>>

let uploads: Uploads
beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  uploads = await startUploads()
})

const ended = (page: UploadDesk) => vi.waitFor(() => expect(page.isAnyRunning()).toBe(false), patience)

test.each<[UploadKind, string, string]>([
  ['smartbuild', ' Friday ', ' Friday '],
  ['buildinfo', '  ', ''],
])('a folder becomes a %s in a new version and a new track', async (kind, name, expected) => {
  const { studio, openPage, input, versions, track } = uploads
  const page = openPage()
  const task = page.start(input({ uploadBackendType: kind, buildNameString: name }))!
  expect(await task.ended).toBeNull()
  expect(uploads.delivered('Desktop')).toEqual(FILES)
  expect(versions()).toEqual(['2.0'])
  const build = studio.world.builds.find(({ id }) => id === track('Desktop')!.builds[0]!.build_id)!
  expect([build.build_name, isSmartBuild(build)]).toEqual([expected, kind === 'smartbuild'])
  await ended(page)
  expect([...page.cards]).toEqual([])
})

test.each<[string, boolean]>([
  ['smart', true],
  ['plain', false],
])('an empty %s build gets the files, and no other build is created', async (_, isSmart) => {
  const { studio, openPage, input, channel, build } = uploads
  const empty = build({ smart: isSmart, empty: true })
  const { row } = channel.track('Desktop', empty)
  const before = [studio.world.versions.length, studio.world.builds.length]
  const directive = { type: 'existing', data: row } as const
  const task = openPage().start(input({ channelDirective: directive, existingBuild: empty.row }))!
  expect(await task.ended).toBeNull()
  expect(uploads.delivered('Desktop')).toEqual(FILES)
  expect([studio.world.versions.length, studio.world.builds.length]).toEqual(before)
  expect(isSmartBuild(empty.row)).toBe(true)
})

test('a build that a colleague has just filled keeps its files', async () => {
  const { studio, openPage, input, channel, build } = uploads
  const full = build({ files: 1 })
  const { row } = channel.track('Desktop', full)
  const before = studio.world.contents.get(full.id)!.files
  const directive = { type: 'existing', data: row } as const
  const task = openPage().start(input({ channelDirective: directive, existingBuild: full.row }))!
  expect(await task.ended).toEqual({ kind: 'BUILD_IS_FULL' })
  expect(studio.world.contents.get(full.id)!.files).toBe(before)
})

type Trouble = (page: ReturnType<Uploads['openPage']>, task: ReturnType<typeof page.start>) => unknown

const cutOff = { command: 'upload', afterFiles: 1, end: 3, print: 'The connection was reset\n' }
const waits = { command: 'upload', afterFiles: 1, end: 'waits' } as const

test.each<[string, typeof cutOff | typeof waits, Trouble, object]>([
  ['is cut off', cutOff, () => {}, { kind: 'UPLOAD_ERROR', log: 'The connection was reset' }],
  ['is cancelled', waits, (_, task) => task!.cancel(), { kind: 'CANCELLED' }],
])('when an upload %s, its track delivers the previous build again', async (_, order, trouble, expected) => {
  const { tool, openPage, input, channel, build, track, versions, failures } = uploads
  const { row } = channel.track('Desktop', build({ name: 'First' }))
  const head = row.builds[0]!.build_id
  await tool.order(order)
  const page = openPage()
  const directive = { type: 'existing', data: row } as const
  const task = page.start(input({ channelDirective: directive }))!
  expect(page.start(input({ channelDirective: directive }))).toBeNull()
  await vi.waitFor(() => expect(task.read().stage).toBe('_4_binaryUploadReadinessAwait'), patience)
  await trouble(page, task)
  expect(await task.ended).toMatchObject({ ...expected, remains: 'nothing' })
  expect(track('Desktop')!.builds[0]!.build_id).toBe(head)
  expect(versions()).toEqual(['1.0'])
  await vi.waitFor(() => expect(failures).toMatchObject([expected]), patience)
})

test("an empty build can become its track's head again on the second attempt", async () => {
  const { tool, openPage, input, channel, build } = uploads
  const empty = build({ smart: true, empty: true })
  const { row } = channel.track('Desktop', build({ name: 'First' }))
  const directive = { type: 'existing', data: row } as const
  const again = input({ channelDirective: directive, existingBuild: empty.row })
  const page = openPage()
  await tool.order(cutOff)
  expect(await page.start(again)!.ended).toMatchObject({ kind: 'UPLOAD_ERROR', remains: 'nothing' })
  expect(await page.start(again)!.ended).toBeNull()
  expect(row.builds[0]!.build_id).toBe(empty.id)
})

test('a failed upload removes its new track and version, but a track without another build keeps this one', async () => {
  const { studio, tool, openPage, input, channel, versions, track } = uploads
  const page = openPage()
  await tool.order(cutOff)
  expect(await page.start(input())!.ended).toMatchObject({ remains: 'nothing' })
  expect([track('Desktop'), versions()]).toEqual([undefined, []])

  const { row } = channel.track('Empty')
  await tool.order(cutOff)
  const task = page.start(input({ channelDirective: { type: 'existing', data: row } }))!
  expect(await task.ended).toMatchObject({ remains: 'head' })
  expect([row.builds.length, versions()]).toEqual([1, ['2.0']])
  expect(studio.world.contents.get(row.builds[0]!.build_id)?.state).toBe('UPLOAD_INCOMPLETE')
})

test('a build that its track refuses still gets its files, also after the page reloads', async () => {
  const { studio, tool, sign, giveSign, openPage, input, channel, build, track, versions, failures } = uploads
  const first = build({ name: 'First' })
  const { row } = channel.track('Desktop', first)
  studio.faults.next('POST *tracks/*', { status: 403 })
  await tool.order({ command: 'upload', afterFiles: 1, until: sign })
  const task = openPage().start(input({ channelDirective: { type: 'existing', data: row } }))!
  await vi.waitFor(
    () => expect(task.read().failure).toEqual({ kind: 'HEAD_NOT_SET', isBuildThere: false }),
    patience,
  )
  const next = openPage()
  await next.resume()
  expect([...next.cards.keys()]).toEqual([row.id])
  await giveSign()
  await ended(next)
  await vi.waitFor(
    () => expect(failures).toContainEqual({ kind: 'HEAD_NOT_SET', isBuildThere: true }),
    patience,
  )
  expect([track('Desktop')!.builds[0]!.build_id, versions()]).toEqual([first.id, ['1.0', '2.0']])
  const made = studio.world.builds.at(-1)!
  expect(studio.world.contents.get(made.id)?.state).toBe('AVAILABLE')
})

test.each(['is cancelled', 'arrives'])(
  'when the answer to a change of the track was lost, the hub reads the track again after the upload %s',
  async (end) => {
    const { studio, tool, sign, giveSign, openPage, input, channel, build } = uploads
    const first = build({ name: 'First' })
    const empty = build({ smart: true, empty: true })
    const { row } = channel.track('Desktop', first)
    shortenPauses()
    const stop = studio.faults.every('POST *tracks/*', { cutAfterBytes: 0 })
    await tool.order({ command: 'upload', afterFiles: 1, until: sign })
    const directive = { type: 'existing', data: row } as const
    const task = openPage().start(input({ channelDirective: directive, existingBuild: empty.row }))!
    await vi.waitFor(() => expect(task.read().failure?.kind).toBe('HEAD_NOT_SET'), patience)
    expect(row.builds[0]!.build_id).toBe(empty.id)
    stop()
    if (end === 'arrives') await giveSign()
    else task.cancel()
    expect(await task.ended).toEqual(end === 'arrives' ? null : { kind: 'CANCELLED', remains: 'nothing' })
    expect(row.builds[0]!.build_id).toBe(end === 'arrives' ? empty.id : first.id)
  },
)

test.each(['is cancelled', 'arrives'])(
  'a new track whose creation was not confirmed is found again once the upload %s',
  async (end) => {
    const { studio, tool, sign, giveSign, openPage, input, track, versions } = uploads
    shortenPauses()
    const outage = Promise.withResolvers<void>()
    studio.faults.next('POST *tracks', { until: outage.promise, cutAfterBytes: 0 })
    await tool.order({ command: 'upload', afterFiles: 1, until: sign })
    const page = openPage()
    const task = page.start(input())!
    const isAsked = () =>
      studio.requests.some(({ method, path }) => `${method} ${path}`.match(/^POST.*tracks$/))
    await vi.waitFor(() => expect(isAsked()).toBe(true), patience)
    const stop = studio.faults.every('GET *tracks*', { status: 503 })
    outage.resolve()
    await vi.waitFor(() => expect(task.read().failure?.kind).toBe('HEAD_NOT_SET'), patience)
    expect(track('Desktop')!.builds).toEqual([])
    stop()
    if (end === 'arrives') await giveSign()
    else task.cancel()
    expect(await task.ended).toEqual(end === 'arrives' ? null : { kind: 'CANCELLED', remains: 'nothing' })
    expect([uploads.delivered('Desktop'), versions()]).toEqual(
      end === 'arrives' ? [FILES, ['2.0']] : [{}, []],
    )
    if (end !== 'arrives') expect(track('Desktop')).toBeUndefined()
    await vi.waitFor(() => expect([...page.cards]).toEqual([]), patience)
  },
)

test.each([
  ['is lost', 'DELETE *', { drop: true }],
  ['breaks off', 'GET *tracks*', { cutAfterBytes: 0 }],
])('what cannot be taken back because a reply %s is taken back later', async (_, requests, fault) => {
  const { studio, tool, openPage, input, channel, build, track, versions, noneIsKept } = uploads
  const first = build({ name: 'First' })
  const { row } = channel.track('Desktop', first)
  await tool.order(waits)
  const page = openPage()
  const task = page.start(input({ channelDirective: { type: 'existing', data: row } }))!
  await vi.waitFor(() => expect(task.read().stage).toBe('_4_binaryUploadReadinessAwait'), patience)
  shortenPauses()
  const heal = studio.faults.every(requests, fault)
  task.cancel()
  expect(await task.ended).toEqual({ kind: 'CANCELLED', remains: 'everything' })
  heal()
  await noneIsKept()
  expect(versions()).toEqual(['1.0'])
  expect(track('Desktop')!.builds[0]!.build_id).toBe(first.id)
})

test('an upload that fails in the main process ends and leaves nothing', async () => {
  const { openPage, input, versions, track, noneIsKept } = uploads
  vi.spyOn(commonUploadManagerProxy, 'upload').mockRejectedValueOnce(new Error('No such tool'))
  const page = openPage()
  expect(await page.start(input())!.ended).toMatchObject({ kind: 'UPLOAD_ERROR', remains: 'everything' })
  await noneIsKept()
  expect([track('Desktop'), versions()]).toEqual([undefined, []])
  expect(page.isAnyRunning()).toBe(false)
})

test('an upload that cannot start leaves its version name free for the next attempt', async () => {
  const { openPage, input, versions } = uploads
  const page = openPage()
  const refused = left({ kind: 'error', load: { sign: 'UnsupportedArchError', data: null } } as const)
  vi.spyOn(commonUploadManagerProxy, 'upload').mockResolvedValueOnce(refused)
  expect(await page.start(input())!.ended).toEqual({ kind: 'UPLOAD_NOT_STARTED', remains: 'nothing' })
  expect(versions()).toEqual([])
  expect(await page.start(input())!.ended).toBeNull()
})

test('a hub that quits takes back the upload that it interrupts', async () => {
  const { shell, tool, openPage, input, channel, build, track, versions } = uploads
  const first = build({ name: 'First' })
  const { row } = channel.track('Desktop', first)
  await tool.order(waits)
  const task = openPage().start(input({ channelDirective: { type: 'existing', data: row } }))!
  await vi.waitFor(() => expect(track('Desktop')!.builds[0]!.build_id).not.toBe(first.id), patience)
  await vi.waitFor(() => expect(task.read().stage).toBe('_4_binaryUploadReadinessAwait'), patience)
  shell.quit()
  await shell.ended
  expect([track('Desktop')!.builds[0]!.build_id, versions()]).toEqual([first.id, ['1.0']])
})

test.each([
  ['that the member has closed', true, 0],
  ['that went away unread', false, 1],
])('a failure is reported again unless the member has read it: in a dialog %s', async (_, isClosed, told) => {
  const { tool, openPage, input, failures } = uploads
  await tool.order(cutOff)
  const task = openPage().start(input())!
  const leave = task.watch()
  await task.ended
  await new Promise(setImmediate)
  expect(failures).toEqual([])
  if (isClosed) task.confirm()
  leave()
  await new Promise(setImmediate)
  expect(failures).toHaveLength(told)
})

test('a build takes files from one upload at a time', async () => {
  const { studio, tool, openPage, input } = uploads
  await tool.order(waits)
  const page = openPage()
  const task = page.start(input())!
  await vi.waitFor(() => expect(task.read().trackId).not.toBeNull(), patience)
  const [coming] = studio.world.builds
  expect(page.start(input({ existingBuild: coming }))).toBeNull()
})

test('taking back a failed upload leaves the next upload to the same build alone', async () => {
  const { tool, sign, giveSign, openPage, input, channel, build, waits: waited } = uploads
  const empty = build({ smart: true, empty: true })
  const { row } = channel.track('Desktop', empty)
  const directive = { type: 'existing', data: row } as const
  const again = input({ channelDirective: directive, existingBuild: empty.row })
  const page = openPage()
  vi.spyOn(commonUploadManagerProxy, 'upload').mockRejectedValueOnce(new Error('No such tool'))
  expect(await page.start(again)!.ended).toMatchObject({ remains: 'everything' })

  await tool.order({ command: 'upload', afterFiles: 1, until: sign })
  const task = page.start(again)!
  await vi.waitFor(() => expect(waited).toContain(15_000), patience)
  await giveSign()
  expect(await task.ended).toBeNull()
  expect(uploads.delivered('Desktop')).toEqual(FILES)
})

test('a build takes no new upload while its last one is being taken back', async () => {
  const { studio, clock, openPage, input, channel, build, noneIsKept } = uploads
  const empty = build({ smart: true, empty: true })
  const { row } = channel.track('Desktop', empty)
  const again = input({ channelDirective: { type: 'existing', data: row }, existingBuild: empty.row })
  const page = openPage()
  vi.spyOn(commonUploadManagerProxy, 'upload').mockRejectedValueOnce(new Error('No such tool'))
  expect(await page.start(again)!.ended).toMatchObject({ remains: 'everything' })

  const stop = studio.faults.every('*', { delayMs: 1000 })
  await vi.waitFor(
    () => expect(studio.requests.some(({ status }) => status === undefined)).toBe(true),
    patience,
  )
  expect(page.start(again)).toBeNull()
  stop()
  await clock.advance(1000)
  await noneIsKept()
})

test('a page that reloads before the tool has started takes back what was created so far', async () => {
  const { studio, clock, openPage, input, versions } = uploads
  studio.faults.next('POST *builds', { delayMs: 1000 })
  const task = openPage().start(input())!
  await vi.waitFor(() => expect(versions()).toEqual(['2.0']), patience)
  await vi.waitFor(async () => {
    const next = openPage()
    await next.resume()
    expect(next.isAnyRunning()).toBe(true)
  }, patience)
  await vi.waitFor(() => expect(versions()).toEqual([]), patience)
  await clock.advance(1000)
  expect(await task.ended).toMatchObject({ kind: 'CREATE_BUILD_FAILED' })
})

test('cancelling keeps a head that a colleague has just set', async () => {
  const { tool, openPage, input, channel, build } = uploads
  const desktop = channel.track('Desktop', build({ name: 'First' }))
  await tool.order(waits)
  const task = openPage().start(input({ channelDirective: { type: 'existing', data: desktop.row } }))!
  await vi.waitFor(() => expect(task.read().stage).toBe('_4_binaryUploadReadinessAwait'), patience)
  const theirs = build({ name: 'Theirs' })
  desktop.add(theirs)
  task.cancel()
  await task.ended
  expect(desktop.row.builds[0]!.build_id).toBe(theirs.id)
})

test('a page that reloads finds its upload again', async () => {
  const { tool, sign, giveSign, openPage, input, failures } = uploads
  await tool.order({ command: 'upload', afterFiles: 1, until: sign })
  const task = openPage().start(input())!
  await vi.waitFor(() => expect(task.read().trackId).not.toBeNull(), patience)

  const next = openPage()
  await next.resume()
  expect([...next.cards.keys()]).toEqual([task.read().trackId])
  await giveSign()
  await ended(next)
  expect(uploads.delivered('Desktop')).toEqual(FILES)
  expect(failures).toEqual([])
})

test('the next start of the hub takes back what the last one has left unfinished', async () => {
  const { studio, openPage, channel, comet, failures, versions, track, input } = uploads
  const cutOff = comet.version('2.0').build({ platform: 'windows', smart: true, empty: true })
  const { namespace, gameId } = input()
  const begun: BegunUpload = {
    uploadId: 'of the last hub',
    target: {
      namespace,
      gameId,
      type: 'smartbuild',
      buildId: cutOff.id,
      versionId: cutOff.row.game_version_id,
      made: 'version and build',
    },
    track: { is: 'made', trackId: channel.track('Desktop', cutOff).id },
  }
  await keptByMember('running-uploads', anything).save(studio.world.members[0]!.userId, [begun])
  const page = openPage()
  await page.resume()
  await ended(page)
  await vi.waitFor(() => expect(failures).toMatchObject([{ kind: 'UPLOAD_ERROR' }]), patience)
  expect([track('Desktop'), versions()]).toEqual([undefined, []])

  const next = openPage()
  await next.resume()
  expect(next.isAnyRunning()).toBe(false)
})
