import { expect, onTestFinished, test, vi } from 'vitest'

import type { Role } from '../../../studio/world/roles.ts'
import { makeGameFolder } from '../../../test/harness/game-folder.ts'
import { channels } from '../../channels/channels.tsx'
import { providers } from '../../channels/testing/installed-builds.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { uploads, UploadsProvider } from '../uploads.tsx'

const HINT = 'Drop files on an existing track'
const NEW_TRACK = 'Enter track name'
const TRACK = 'Enter version name'

function send(type: string, target: Element, path: string, kind = 'Files') {
  const dataTransfer = { types: [kind], files: [{ path }] }
  target.dispatchEvent(Object.assign(new Event(type, { bubbles: true, cancelable: true }), { dataTransfer }))
}

async function startWithTrack(role: Role, platform: 'linux' | 'darwin' = 'linux', isDefault = false) {
  const desk = await makeGameFolder({ 'Comet.sh': 'the game' })
  onTestFinished(desk.remove)
  const { studio, open } = await startScreenTest({ platform })
  const member = studio.world.member('Ada Brandt', role)
  const comet = studio.world.game('Comet', { isDefault })
  const nightly = comet.channel('Nightly').subscribe(member)
  nightly.track('Desktop', comet.build({ platform: 'linux', name: 'First' }))
  const page = await open([channels, uploads], {
    as: member,
    at: `/games/${comet.id}/channels/distribution/${nightly.id}`,
    providers: [...providers, UploadsProvider],
  })
  await page.sees('First')
  // The frame names the game as soon as the page knows all of it.
  await page.sees('Comet')
  const main = [...document.querySelectorAll('main')].at(-1)!
  return { ...page, main, folder: desk.folder }
}

const patience = { timeout: 30_000, interval: 10 }

const placeholders = () => [...document.querySelectorAll('input')].map((input) => input.placeholder)

test.each<[Role, 'page' | 'card', string | null]>([
  ['developer', 'page', NEW_TRACK],
  ['developer', 'card', TRACK],
  ['user', 'card', TRACK],
  ['user', 'page', null],
])('what a %s drops on the %s asks for the right track', async (role, place, expected) => {
  const { main, folder, seesNot } = await startWithTrack(role)
  send('dragenter', main, folder)
  await vi.waitFor(() => {
    send('dragover', main, folder)
    expect(document.body.textContent).toContain(HINT)
  }, patience)
  // The layer of the card that hears what is over it.
  const target = place === 'page' ? main : main.querySelector('article > :last-child')!
  await vi.waitFor(() => {
    send('dragover', target, folder)
    expect(main.querySelector('[class*=overCard]') !== null).toBe(place === 'card')
  }, patience)
  send('drop', target, folder)
  await seesNot(HINT)
  if (!expected) return expect(document.querySelector('[role=dialog]')).toBeNull()
  await vi.waitFor(() => expect(placeholders()).toContain(expected), patience)
  expect(placeholders().includes(NEW_TRACK)).toBe(expected === NEW_TRACK)
})

test.each<[string, Parameters<typeof startWithTrack>, string]>([
  ['a text', ['developer'], 'text/plain'],
  ['a guest', ['guest'], 'Files'],
  ['macOS', ['developer', 'darwin'], 'Files'],
])('nothing can be dropped: %s', async (_, start, kind) => {
  const { main, folder } = await startWithTrack(...start)
  send('dragenter', main, folder, kind)
  send('dragover', main, folder, kind)
  await new Promise(requestAnimationFrame)
  expect(document.body.textContent).not.toContain(HINT)
})
