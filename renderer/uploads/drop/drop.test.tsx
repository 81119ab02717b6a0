import { expect, onTestFinished, test, vi } from 'vitest'

import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
import { anything } from '../../../shared/core/codec.ts'
import type { Role } from '../../../studio/world/roles.ts'
import type { BuildUploadState } from '../../../studio/world/rows.ts'
import { makeGameFolder } from '../../../test/harness/game-folder.ts'
import { channels } from '../../channels/channels.tsx'
import { providers } from '../../channels/testing/installed-builds.ts'
import { AppStateSessionHelper, keptByMember } from '../../foundation/state/state.ts'
import { SignInGate } from '../../page-shell/sign-in/sign-in-gate.tsx'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { uploads, UploadsProvider } from '../uploads.tsx'

interface Start {
  platform?: 'linux' | 'darwin'
  /** The state of the files of the track's build. Null for a track without a build. */
  state?: BuildUploadState | null
  /** The studio takes a second to return that build. */
  isSlow?: boolean
}

const HINT = 'Drop files on an existing track'
const NEW_TRACK = 'Enter track name'
const TRACK = 'Enter version name'

function send(type: string, target: Element, path: string, kind = 'Files') {
  const dataTransfer = { types: [kind], files: [{ path }] }
  target.dispatchEvent(Object.assign(new Event(type, { bubbles: true, cancelable: true }), { dataTransfer }))
}

async function startWithTrack(
  role: Role,
  { platform = 'linux', state = 'AVAILABLE', isSlow = false }: Start = {},
) {
  const desk = await makeGameFolder({ 'Comet.sh': 'the game' })
  onTestFinished(desk.remove)
  const { studio, clock, open, makeSession } = await startScreenTest({
    platform,
    libsDir: desk.tool.libsDir,
  })
  const member = studio.world.member('Ada Brandt', role)
  const comet = studio.world.game('Comet')
  const nightly = comet.channel('Nightly').subscribe(member)
  const content = { state: state ?? 'AVAILABLE' }
  const first = comet.build({ platform: 'linux', name: 'First', smart: true, content })
  const desktop = nightly.track('Desktop', first)
  if (!state) desktop.row.builds = []
  if (isSlow) studio.faults.next(`GET *builds/${first.id}`, { delayMs: 1000 })
  const page = await open([channels, uploads], {
    as: member,
    at: `/games/${comet.id}/channels/distribution/${nightly.id}`,
    gates: [SignInGate],
    providers: [...providers, UploadsProvider],
  })
  await page.sees(isSlow || !state ? 'Desktop' : 'First')
  // The frame shows the game's name once the page has loaded everything about it.
  await page.sees('Comet')
  const main = [...document.querySelectorAll('main')].at(-1)!

  /** Drags the folder over the page, or on to its first card, and drops it there. */
  async function drop(place: 'page' | 'card', folder = desk.folder) {
    send('dragenter', main, folder)
    await vi.waitFor(() => {
      send('dragover', main, folder)
      expect(document.body.textContent).toContain(HINT)
    }, patience)
    // The part of the card that listens for dragged files.
    const target = place === 'page' ? main : main.querySelector('article > :last-child')!
    await vi.waitFor(() => {
      send('dragover', target, folder)
      expect(main.querySelector('[class*=overCard]') !== null).toBe(place === 'card')
    }, patience)
    send('drop', target, folder)
    await page.seesNot(HINT)
  }
  const notes = keptByMember('running-uploads', anything)
  const noUploadIsLeft = () =>
    vi.waitFor(async () => expect(await notes.load(member.userId)).toEqual([]), patience)
  async function signInAgain() {
    AppStateSessionHelper.clearSession()
    await page.sees('Log in')
    await AppStateSessionHelper.setSession(makeSession(member))
  }
  return {
    ...page,
    studio,
    clock,
    first,
    desktop,
    main,
    drop,
    folder: desk.folder,
    tool: desk.tool,
    sign: desk.sign,
    giveSign: desk.giveSign,
    noUploadIsLeft,
    signInAgain,
  }
}

const patience = { timeout: 30_000, interval: 10 }

const placeholders = () => [...document.querySelectorAll('input')].map((input) => input.placeholder)

test.each<[Role, 'page' | 'card', string | null]>([
  ['developer', 'page', NEW_TRACK],
  ['developer', 'card', TRACK],
  ['user', 'card', TRACK],
  ['user', 'page', null],
])('a %s who drops a folder on the %s is asked for the right track', async (role, place, expected) => {
  const { drop } = await startWithTrack(role)
  await drop(place)
  if (!expected) return expect(document.querySelector('[role=dialog]')).toBeNull()
  await vi.waitFor(() => expect(placeholders()).toContain(expected), patience)
  expect(placeholders().includes(NEW_TRACK)).toBe(expected === NEW_TRACK)
})

test.each<[string, Parameters<typeof startWithTrack>, string]>([
  ['a text instead of files', ['developer'], 'text/plain'],
  ['files of a guest', ['guest'], 'Files'],
  ['files on macOS', ['developer', { platform: 'darwin' }], 'Files'],
])('the page does not accept %s', async (_, start, kind) => {
  const { main, folder } = await startWithTrack(...start)
  send('dragenter', main, folder, kind)
  send('dragover', main, folder, kind)
  await new Promise(requestAnimationFrame)
  expect(document.body.textContent).not.toContain(HINT)
})

test('a track takes another build while its last upload seems to be stuck', async () => {
  const test = await startWithTrack('developer', { state: 'UPLOADING' })
  const { studio, first, desktop, drop, press, sees, types, noUploadIsLeft } = test
  await drop('card')
  await sees('or their upload was interrupted')
  await press('Upload another build')
  await types('Type new version name', studio.world.versions[0]!.version_string)
  await press('Upload')
  await press('Back to Form')
  // The question is not repeated.
  await types('Type new version name', '2.0')
  await press('Upload')
  await vi.waitFor(() => expect(desktop.row.builds[0]!.build_id).not.toBe(first.id), patience)
  await noUploadIsLeft()
  expect(first.content.state).toBe('UPLOADING')
})

test('a folder that is dropped before the card knows its build still warns that the build will be replaced', async () => {
  const { clock, drop, sees } = await startWithTrack('developer', { isSlow: true })
  await drop('card')
  await sees('Preparing for Upload')
  await clock.advance(1000)
  await sees('You are about to replace the build from existing:')
})

test.each<BuildUploadState>(['AVAILABLE', 'UPLOAD_INCOMPLETE'])(
  'a build that a colleague has just given to the track is replaced only after a question (previous build: %s)',
  async (state) => {
    const { studio, first, desktop, drop, press, sees, noUploadIsLeft } = await startWithTrack('developer', {
      state,
    })
    await drop('card')
    await sees('You are about to replace the build from existing:')
    const mended = studio.world.game('Comet').build({ platform: 'linux', name: 'Mended', smart: true })
    desktop.add(mended)
    await press('Upload')
    await sees('A colleague has just given this track another build.')
    expect(desktop.row.builds[0]!.build_id).toBe(mended.id)
    await press('Upload another build')
    const headOfOthers = expect.toBeOneOf([first.id, mended.id])
    await vi.waitFor(() => expect(desktop.row.builds[0]!.build_id).not.toEqual(headOfOthers), patience)
    await noUploadIsLeft()
  },
)

test('a build that a colleague has given to the track during a refused upload is replaced only after a question', async () => {
  const { studio, desktop, drop, press, types, sees } = await startWithTrack('developer')
  await drop('card')
  await types('Type new version name', studio.world.versions[0]!.version_string)
  await press('Upload')
  await sees('already exists')
  const mended = studio.world.game('Comet').build({ platform: 'linux', name: 'Mended', smart: true })
  desktop.add(mended)
  await press('Back to Form')
  await types('Type new version name', '3.0')
  await press('Upload')
  await sees('A colleague has just given this track another build.')
  expect(desktop.row.builds[0]!.build_id).toBe(mended.id)
})

test('a folder becomes a smart build where the tool for legacy builds does not run', async () => {
  const { studio, drop, press, types, sees, noUploadIsLeft } = await startWithTrack('developer')
  await drop('page')
  await sees('Upload folder:')
  expect(document.body.textContent).not.toContain('Legacy Build')
  await types('Track name*', 'Other')
  await press('Upload')
  const other = () => studio.world.tracks.find(({ name }) => name === 'Other')
  await vi.waitFor(() => expect(other()?.builds).toHaveLength(1), patience)
  await noUploadIsLeft()
  expect(isSmartBuild(studio.world.builds.at(-1)!)).toBe(true)
})

test('nothing is uploaded to a channel that a colleague has just archived', async () => {
  const { studio, desktop, drop, press, sees } = await startWithTrack('developer')
  await drop('card')
  await sees('You are about to replace the build from existing:')
  const channel = studio.world.channels.find(({ id }) => id === desktop.row.channel_id)!
  channel.archived = true
  await press('Upload')
  await sees('A colleague has archived this channel.')
  expect(studio.world.versions).toHaveLength(1)
  channel.archived = false
  await press('Upload')
  await vi.waitFor(() => expect(studio.world.versions).toHaveLength(2), patience)
})

test('an upload can be cancelled while the studio is creating the build', async () => {
  const test = await startWithTrack('developer')
  const { studio, clock, drop, press, sees, seesNot, noUploadIsLeft } = test
  await drop('card')
  studio.faults.next('POST */versions', { delayMs: 1000 })
  await press('Upload')
  await sees('Creating Build, Please Wait...')
  await press('Cancel', { inDialog: true })
  await seesNot('Please Wait')
  await vi.waitFor(
    () => expect(studio.requests.filter(({ method }) => method === 'POST').at(-1)?.path).toMatch(/versions$/),
    patience,
  )
  await clock.advance(1000)
  await noUploadIsLeft()
  expect(studio.world.versions).toHaveLength(1)
})

test('no dialog stays open while the files are uploaded', async () => {
  const test = await startWithTrack('developer')
  const { studio, tool, drop, press, seesNot, noUploadIsLeft } = test
  await tool.order({ command: 'upload', afterFiles: 1, end: 'waits' })
  await drop('card')
  await press('Upload')
  await vi.waitFor(() => expect(studio.world.builds).toHaveLength(2), patience)
  await seesNot('Please Wait')
  expect(document.querySelector('[role=dialog]')).toBeNull()
  await press('Cancel')
  await noUploadIsLeft()
  expect(studio.world.builds).toHaveLength(1)
})

test('a folder that the tool refuses at once leads back to the form', async () => {
  const { tool, drop, press, sees, find, noUploadIsLeft } = await startWithTrack('developer')
  await tool.order({ command: 'upload', afterFiles: 0, end: 1, print: 'The key does not fit.\n' })
  await drop('card')
  await press('Upload')
  await sees('The key does not fit.')
  await press('Back to Form')
  expect(await find('Type new version name')).toBeTruthy()
  await noUploadIsLeft()
})

test('a refused upload to a track without a build can be sent again', async () => {
  const test = await startWithTrack('developer', { state: null })
  const { studio, desktop, tool, drop, press, types, sees, noUploadIsLeft } = test
  await tool.order({ command: 'upload', afterFiles: 0, end: 1, print: 'The key does not fit.\n' })
  await drop('card')
  await types('Type new version name', '2.0')
  await press('Upload')
  await sees('The track had no other build, so it keeps the incomplete one.')
  await press('Back to Form')
  await press('Upload')
  const head = () => studio.world.contents.get(desktop.row.builds[0]!.build_id)
  await vi.waitFor(() => expect(head()?.state).toBe('AVAILABLE'), patience)
  await noUploadIsLeft()
})

test('an upload whose empty build was just filled by a colleague can get a new one', async () => {
  const test = await startWithTrack('developer', { state: 'UPLOAD_INCOMPLETE' })
  const { first, desktop, drop, press, sees, noUploadIsLeft } = test
  await drop('card')
  await sees('Upload folder:')
  first.content.state = 'AVAILABLE'
  await press('Upload')
  await sees('A colleague has already uploaded files to this build.')
  await press('Back to Form')
  await press('Upload')
  await vi.waitFor(() => expect(desktop.row.builds[0]!.build_id).not.toBe(first.id), patience)
  await noUploadIsLeft()
})

test.each([
  ['many lines', 'Reading Level1.pak\nLevel1.pak needs another key.\n'],
  ['one long line', `Level1.pak needs another key. ${'It has expired. '.repeat(50)}Reading Level1.pak\n`],
])('an upload that fails without a dialog shows the reason, and on request all of %s', async (_, print) => {
  const test = await startWithTrack('developer')
  const { studio, tool, sign, giveSign, drop, press, sees, seesNot, noUploadIsLeft, signInAgain } = test
  await tool.order({ command: 'upload', afterFiles: 1, until: sign, end: 1, print })
  await drop('card')
  await press('Upload')
  await vi.waitFor(() => expect(studio.world.builds).toHaveLength(2), patience)
  await seesNot('Please Wait')
  await giveSign()
  await sees('The upload has failed: Level1.pak needs another key.')
  await seesNot('Reading Level1.pak')
  await press('Show details')
  await sees('Reading Level1.pak')
  await press('Close', { inDialog: true })
  await seesNot('Reading Level1.pak')
  await noUploadIsLeft()

  await signInAgain()
  await press('Show details')
  await sees('Reading Level1.pak')
  // The log stays open when its message is closed or makes room for others.
  document.querySelector<HTMLElement>('[role=log] button[title=Close]')!.click()
  await seesNot('Show details')
  await sees('Reading Level1.pak')
})

test('"Back to Form" after a refused upload keeps everything that was filled in', async () => {
  const test = await startWithTrack('developer')
  const { studio, first, desktop, drop, press, types, find, sees, noUploadIsLeft } = test
  await drop('card')
  await types('Type new version name', studio.world.versions[0]!.version_string)
  await types('Type new build name', 'With the new sky')
  await press('Encrypted build?')
  await types('Encryption key', 'k3y')
  await press('Upload')
  await sees('already exists')
  await press('Back to Form')
  expect(((await find('Encryption key')) as HTMLInputElement).value).toBe('k3y')
  await types('Type new version name', 'free')
  await press('Upload')
  await vi.waitFor(() => expect(desktop.row.builds[0]!.build_id).not.toBe(first.id), patience)
  await noUploadIsLeft()
  expect(studio.world.builds.at(-1)!.build_name).toBe('With the new sky')
  await sees('With the new sky')
  expect(document.querySelector('[role=dialog]')).toBeNull()
  expect(document.querySelector('[role=log]')?.textContent ?? '').toBe('')
})

test('a member who does not wait for the form finds it filled in next time', async () => {
  const { studio, clock, drop, press, types, find, sees, seesNot } = await startWithTrack('developer')
  const taken = studio.world.versions[0]!.version_string
  await drop('card')
  await types('Type new version name', taken)
  await press('Upload')
  await sees('already exists')
  studio.faults.next('GET */tracks/*', { delayMs: 1000 })
  await press('Back to Form')
  await sees('Preparing for Upload')
  await press('Cancel', { inDialog: true })
  await seesNot('Preparing for Upload')
  await clock.advance(1000)
  await drop('card')
  expect(((await find('Type new version name')) as HTMLInputElement).value).toBe(taken)
})

test('dropping a folder again after its upload was refused restores the form', async () => {
  const test = await startWithTrack('developer')
  const { studio, first, desktop, drop, press, types, find, sees, seesNot, noUploadIsLeft } = test
  const taken = studio.world.versions[0]!.version_string
  const valueOf = async (field: string) => ((await find(field)) as HTMLInputElement).value
  await drop('card')
  await types('Type new version name', taken)
  await types('Type new build name', 'With the new sky')
  await press('Upload')
  await sees(`version ${taken} already exists`)
  await press('Close')
  await seesNot('already exists')

  await drop('card')
  expect(await valueOf('Type new version name')).toBe(taken)
  expect(await valueOf('Type new build name')).toBe('With the new sky')
  await press('Cancel', { inDialog: true })
  await drop('card')
  expect(await valueOf('Type new build name')).toBe('')

  await types('Type new version name', taken)
  await press('Upload')
  await press('Close')
  await drop('card')
  await types('Type new version name', 'free')
  await press('Upload')
  await vi.waitFor(() => expect(desktop.row.builds[0]!.build_id).not.toBe(first.id), patience)
  await noUploadIsLeft()
  await drop('card')
  expect(await valueOf('Type new version name')).toBe('')
})
