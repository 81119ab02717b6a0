import { generatePath } from 'react-router'
import { expect, onTestFinished, test, vi } from 'vitest'

import { anything } from '../../../shared/core/codec.ts'
import type { Studio } from '../../../studio/studio.ts'
import { addMetadata, metadataOf } from '../../../studio/world/metadata.ts'
import { AppStateSessionHelper, keptByMember } from '../../foundation/state/state.ts'
import { versionPath } from '../../foundation/vocabulary/hub-routes.ts'
import { takeBackAttachments } from '../../page-shell/data/calls/attachments.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { versions } from '../versions.tsx'

async function openBuilds() {
  const { studio, clock, open } = await startScreenTest()
  const comet = studio.world.game('Comet')
  const version = comet.version('0.9')
  const first = version.build({ platform: 'windows', name: 'first', content: { launchArguments: '-first' } })
  const second = version.build({ platform: 'linux', name: 'second', smart: true })
  version.build({ platform: 'ps5', name: 'third', empty: true })
  const page = await open(versions, {
    as: studio.world.member('Jonas Weller', 'developer'),
    at: generatePath(versionPath, { gameId: comet.id, versionId: version.id }),
  })
  await page.press('Manage')
  const choose = async (from: string, to: string) => {
    await page.press(from)
    await page.press(to)
  }
  /** Waits for a text that comes from a delayed response. Advances the clock until the request has been sent. */
  const seesLate = (text: string) =>
    vi.waitFor(
      async () => {
        await clock.advance(1000)
        expect(document.body.textContent).toContain(text)
      },
      { timeout: 60_000 },
    )
  return { studio, clock, page, comet, choose, seesLate, first, second }
}

test('a developer changes the launch arguments of the chosen build only', async () => {
  const { page, choose, first, second } = await openBuilds()
  await page.sees('-first')
  await choose('Windows - first', 'Linux - second')
  await page.seesNot('-first')
  await page.press('Edit Launch arguments')
  await page.types('Type argument commands', '-second')
  await page.press('Save')
  await page.sees('Default launch arguments was updated')
  expect([first, second].map(({ content }) => content.launchArguments)).toEqual(['-first', '-second'])
  await choose('Linux - second', 'PlayStation 5 - third')
  await page.sees('Once the build already uploaded, you can set the launch arguments')
})

const editNotes = () => document.querySelectorAll('section')[1]?.querySelector('button')?.click()

test('release notes that could not be saved stay in the editor', async () => {
  const { studio, page, first } = await openBuilds()
  await page.sees('-first')
  editNotes()
  await page.types('Insert changes information for this current version', 'Faster tides.')
  studio.faults.next('PUT /profiling/*', { status: 400 })
  await page.press('Save')
  await page.sees('Release Notes not updated')
  await page.sees('Faster tides.')
  editNotes()
  await page.press('Save')
  await vi.waitFor(() => expect(first.row.release_notes).toBe('Faster tides.'))
})

test("saving release notes keeps a colleague's status, and does not overwrite their notes unseen", async () => {
  const { page, first } = await openBuilds()
  await page.sees('-first')
  editNotes()
  const typeNotes = (text: string) => page.types('Insert changes information for this current version', text)
  await typeNotes('Faster tides')
  Object.assign(first.row, { build_status: 'doNotUse' })
  await page.press('Save')
  await page.sees('Release Notes was updated')
  expect(first.row).toMatchObject({ build_status: 'doNotUse', release_notes: 'Faster tides' })

  const theirs = 'Faster tides. Crashes on start.'
  await page.seesNot('Cancel')
  editNotes()
  await typeNotes('Faster tides, and fog.')
  Object.assign(first.row, { release_notes: theirs })
  await page.press('Save')
  await page.sees('A colleague has changed the same meanwhile')
  expect(first.row.release_notes).toBe(theirs)
  // Now the member has seen the colleague's notes.
  await page.sees(theirs)
  editNotes()
  await page.press('Save')
  await vi.waitFor(() => expect(first.row.release_notes).toBe('Faster tides, and fog.'))
})

test('a build that a colleague has deleted disappears from the list, with a message', async () => {
  const { studio, page, first } = await openBuilds()
  await page.sees('-first')
  editNotes()
  await page.types('Insert changes information for this current version', 'Faster tides')
  studio.world.builds = studio.world.builds.filter((build) => build !== first.row)
  await page.press('Save')
  await page.sees('A colleague has deleted this meanwhile')
  await page.find('Linux - second')
})

test('unsaved text survives a visit to the dashboard', async () => {
  const { page, first } = await openBuilds()
  await page.sees('-first')
  await page.press('Edit Launch arguments')
  await page.types('Type argument commands', '-unsaved')
  await page.press('Dashboard')
  await page.seesNot('Type argument commands')
  await page.press('Manage')
  await page.press('Save')
  await page.sees('Default launch arguments was updated')
  expect(first.content.launchArguments).toBe('-unsaved')
})

test('a build whose status was changed moves to the end of the list, and the chosen build stays chosen', async () => {
  const { studio, page, choose, seesLate, first } = await openBuilds()
  studio.faults.next('PUT /profiling/*', { delayMs: 1000 })
  await choose('Not set', 'Stable with a note')
  await choose('Windows - first', 'Linux - second')
  await seesLate('Build status were updated')
  expect(first.row).toMatchObject({ build_status: 'stableWithNote', is_stable: 'tbd' })
  await page.press('Linux - second')
  await vi.waitFor(() => {
    const names = [...document.querySelectorAll('[role=menuitemradio]')].map(({ textContent }) => textContent)
    expect(names).toEqual(['Linux - second', 'PlayStation 5 - third', 'Windows - first'])
  })
})

function attach(name: string): void {
  const input = document.querySelector('input[type=file]')!
  const file = new File(['text'], name, { type: 'text/plain' })
  Object.defineProperty(input, 'files', { configurable: true, value: [file] })
  input.dispatchEvent(new Event('change', { bubbles: true }))
}

test('a file that cannot be attached leaves the previous one, and a new one shows before the list has it', async () => {
  const { studio, page, choose, seesLate } = await openBuilds()
  await page.find('Upload')
  studio.faults.next('PUT /storage/*', { delayMs: 1000 })
  attach('plan.txt')
  await page.sees('Cancel upload')
  await choose('Windows - first', 'Linux - second')
  await page.find('Upload')
  await choose('Linux - second', 'Windows - first')
  await page.sees('Cancel upload')
  await seesLate('plan.txt')
  studio.faults.next('PUT /storage/*', { status: 500 })
  attach('broken.txt')
  await page.sees('Upload failed')
  await page.sees('plan.txt')
  studio.faults.every('GET */metadata', { status: 400 })
  attach('new plan.txt')
  await page.sees('new plan.txt')
})

test.each([
  ['is announced', 'POST', '*/metadata'],
  ['is sent', 'PUT', '/storage/*'],
])("cancelling an upload while it %s keeps a colleague's file", async (_, step, address) => {
  const { studio, clock, page, first } = await openBuilds()
  await page.find('Upload')
  const known = studio.requests.length
  studio.faults.next(`${step} ${address}`, { delayMs: 1000 })
  attach('symbols.zip')
  const isUnderWay = () => studio.requests.slice(known).some(({ method }) => method === step)
  await vi.waitFor(() => expect(isUnderWay()).toBe(true))
  const filename = 'symbols.zip'
  const path = `metadata/${first.id}/theirs/${filename}`
  const theirs = addMetadata(studio.world, { build_id: first.id, type: 'buildAttachment', filename, path })
  await page.press('Cancel upload')
  await clock.advance(1000)
  await page.find('Upload')
  const attached = () => metadataOf(studio.world).filter(({ type }) => type === 'buildAttachment')
  await vi.waitFor(() => expect(attached()).toEqual([theirs]))
})

/** What the member's next page does at its start. */
function cleanUp({ world, apiParam }: Studio): Promise<void> {
  const { urls } = apiParam()
  const apiAsyncParam = {
    urls,
    getSessionFn: AppStateSessionHelper.safeGetSession,
    getForUnauthorized: () => ({ urls }),
    getAbortControllerSignal: () => undefined,
  }
  return takeBackAttachments(world.members[0]!.userId, { apiAsyncParam })
}

test.each([
  ['is refused', { status: 403 }, 0],
  ['gets no answer', { drop: true }, 0],
  ['gets no answer on a computer whose clock is an hour fast', { drop: true }, 3_600_000],
])("an attachment that %s leaves a colleague's upload of the same name alone", async (_, fault, fastMs) => {
  const { studio, clock, page, first } = await openBuilds()
  await page.find('Upload')
  const known = studio.requests.length
  studio.faults.next('POST */metadata', { ...fault, delayMs: 1000 })
  attach('symbols.zip')
  await vi.waitFor(() =>
    expect(studio.requests.slice(known).some(({ method }) => method === 'POST')).toBe(true),
  )
  const filename = 'symbols.zip'
  const theirs = addMetadata(studio.world, {
    build_id: first.id,
    type: 'buildAttachment',
    filename,
    path: `metadata/${first.id}/theirs/${filename}`,
    created_at: new Date(Date.now() - fastMs).toISOString(),
  })
  await clock.advance(1000)
  await page.sees('Upload failed')
  await cleanUp(studio)
  expect(metadataOf(studio.world)).toContain(theirs)
})

test('the previous file shows again although the answer to a new attachment was lost', async () => {
  const { studio, page } = await openBuilds()
  await page.find('Upload')
  attach('plan.txt')
  await page.sees('Upload success')
  vi.useFakeTimers({ toFake: ['setTimeout', 'Date', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
  studio.faults.next('POST */metadata', { cutAfterBytes: 0 })
  attach('newer.txt')
  await page.sees('Upload failed')
  const attached = () =>
    metadataOf(studio.world)
      .filter(({ type }) => type === 'buildAttachment')
      .map(({ filename }) => filename)
  expect(attached()).toEqual(['plan.txt', 'newer.txt'])
  await vi.waitFor(
    async () => {
      // In longer steps, the requests would time out.
      await vi.advanceTimersByTimeAsync(5000)
      expect(attached()).toEqual(['plan.txt'])
    },
    { interval: 20 },
  )
})

test('the previous file shows again after an interrupted upload, and no content type is sent to the storage', async () => {
  const { studio, page, comet, first } = await openBuilds()
  await page.find('Upload')
  attach('plan.txt')
  await page.sees('Upload success')
  const sent = studio.requests.find(({ method, path }) => method === 'PUT' && path.startsWith('/storage/'))
  expect(sent!.headers['content-type'] ?? '').toBe('')

  const { userId } = studio.world.members[0]!
  const place = { namespace: studio.world.namespace, gameId: comet.id, versionId: first.row.game_version_id }
  const path = `metadata/${first.id}/newer.txt`
  const { id } = addMetadata(studio.world, {
    build_id: first.id,
    type: 'buildAttachment',
    filename: 'newer.txt',
    path,
  })
  await keptByMember('begun-attachments', anything).save(userId, [
    { ...place, buildId: first.id, filename: 'newer.txt', id },
  ])
  await cleanUp(studio)
  const files = metadataOf(studio.world).filter(({ type }) => type === 'buildAttachment')
  expect(files.map(({ filename }) => filename)).toEqual(['plan.txt'])
  expect(await keptByMember('begun-attachments', anything).load(userId)).toEqual([])
})
