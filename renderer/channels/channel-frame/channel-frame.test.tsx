import { expect, onTestFinished, test, vi } from 'vitest'

import { removeChannel } from '../../../studio/world/removal.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { channels } from '../channels.tsx'
import { providers } from '../testing/installed-builds.ts'

const NOT_SUBSCRIBED = 'You are currently not subscribed to this channel.'

async function startWithNightly(options = {}) {
  const hub = await startScreenTest()
  const comet = hub.studio.world.game('Comet')
  const nightly = comet.channel('Nightly', options)
  const at = (kind: string) => `/games/${comet.id}/channels/${kind}/${nightly.id}`
  return { ...hub, comet, nightly, at }
}

test('a member subscribes to a channel and leaves it', async () => {
  const { studio, open, at } = await startWithNightly()
  const luis = studio.world.member('Luis Ferreira', 'user')
  const page = await open(channels, { as: luis, at: at('distribution'), providers })
  await page.sees(NOT_SUBSCRIBED)
  await page.sees('0 subscriber(s)')
  await page.press('Subscribe')
  await page.sees('1 subscriber(s)')
  await page.seesNot(NOT_SUBSCRIBED)
  expect(document.querySelector('aside [aria-current=page]')?.textContent).toBe('Nightly')

  await page.press('Leave this channel')
  await page.sees('You are about to leave “Nightly”')
  await page.press('Leave')
  await page.sees('DISTRIBUTION0')
})

test('subscribing twice is no error, and a deleted channel shows that it is gone', async () => {
  const { studio, open, nightly, at } = await startWithNightly()
  const luis = studio.world.member('Luis Ferreira', 'user')
  const page = await open(channels, { as: luis, at: at('distribution'), providers })
  await page.find('Subscribe')
  // The member has subscribed on another machine.
  nightly.subscribe(luis)
  await page.press('Subscribe')
  await page.sees('You have subscribed!')
  await page.sees('DISTRIBUTION1')
  await page.seesNot(NOT_SUBSCRIBED)

  removeChannel(studio.world, nightly.id)
  await page.press('Refresh page')
  await page.sees('DISTRIBUTION0')
  await page.sees('Channel data not found')
})

test('a member who has left the page while subscribing is not taken back to the channel', async () => {
  const { studio, clock, open, at } = await startWithNightly()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const page = await open(channels, { as: ada, at: at('distribution'), providers })
  studio.faults.next('POST */subscribe', { delayMs: 1000 })
  await page.press('Subscribe')
  await page.press('Access')
  await page.sees('No channels')
  await clock.advance(1000)
  await page.sees('You have subscribed!')
  await page.sees('DISTRIBUTION1')
  expect(document.querySelector('aside [aria-current=page]')?.textContent).toBe('Access')
})

test('unarchiving a channel keeps what colleagues have changed', async () => {
  const { studio, open, nightly, at } = await startWithNightly({ archived: true })
  const ada = studio.world.member('Ada Brandt', 'admin')
  nightly.subscribe(ada)
  const page = await open(channels, { as: ada, at: at('distributionArchived'), providers })
  await page.find('Unarchive')
  // A colleague changes the channel.
  nightly.row.description = 'For the fair'
  await page.press('Refresh page')
  await page.sees('For the fair')
  const answer = Promise.withResolvers<void>()
  studio.faults.next('PUT */channels/*', { until: answer.promise })
  await page.press('Unarchive')
  await page.seesNot('Unarchive')
  answer.resolve()
  await page.sees('DISTRIBUTION1')
  expect(nightly.row).toMatchObject({ archived: false, description: 'For the fair' })
})

test('"Refresh page" does not wait for the first answer, which may be outdated', async () => {
  const { studio, open, nightly, at } = await startWithNightly()
  const ada = studio.world.member('Ada Brandt', 'admin')
  nightly.subscribe(ada)
  const first = Promise.withResolvers<void>()
  onTestFinished(() => first.resolve())
  studio.faults.next(`GET */channels/${nightly.id}`, { until: first.promise })
  const page = await open(channels, { as: ada, at: at('distribution'), providers })
  // The page already shows the channel as the sidebar knows it.
  await page.find('Refresh page')
  nightly.row.description = 'For the fair'
  await page.press('Refresh page')
  await page.sees('For the fair')
})

test('a channel that a colleague has unarchived is not deleted', async () => {
  const { studio, open, nightly, at } = await startWithNightly({ archived: true })
  const ada = studio.world.member('Ada Brandt', 'admin')
  nightly.subscribe(ada)
  const page = await open(channels, { as: ada, at: at('distributionArchived'), providers })
  await page.press('Delete')
  await page.find('Delete', { inDialog: true })
  nightly.row.archived = false
  await page.press('Delete', { inDialog: true })
  await page.sees('A colleague has changed this meanwhile')
  expect(studio.world.channels).toContain(nightly.row)
})

test('an open page shows without a reload that a colleague has archived or deleted the channel', async () => {
  const { studio, open, nightly, at } = await startWithNightly()
  const ada = studio.world.member('Ada Brandt', 'admin')
  nightly.subscribe(ada)
  const { setInterval } = globalThis
  const intervals = vi.spyOn(globalThis, 'setInterval')
  onTestFinished(() => intervals.mockRestore())
  intervals.mockImplementation((run, ms = 0) => setInterval(run, Math.min(ms, 50)))
  const page = await open(channels, { as: ada, at: at('distribution'), providers })
  await page.find('Create playtest')
  nightly.row.archived = true
  await page.find('Unarchive')
  await page.seesNot('Add track')
  await page.sees('Nightly archived')
  await page.sees('DISTRIBUTION0')
  expect(document.querySelector('aside [aria-current=page]')?.textContent).toBe('Nightly')
  removeChannel(studio.world, nightly.id)
  await page.sees('Channel data not found')
  await page.sees('ARCHIVED0')
})

test('a dialog of one channel does not open again on the next', async () => {
  const { studio, open, comet, nightly, at } = await startWithNightly()
  const ada = studio.world.member('Ada Brandt', 'admin')
  nightly.subscribe(ada)
  comet.channel('Weekly', { description: 'For the fair' }).subscribe(ada)
  const page = await open(channels, { as: ada, at: at('distribution'), providers })
  await page.press('DISTRIBUTION2')
  await page.press('Create playtest')
  await page.press('Quick Playtest')
  await page.sees('Create a Quick Playtest Channel')
  await page.press('Weekly')
  await page.sees('For the fair')
  expect(document.body.textContent).not.toContain('Create a Quick Playtest Channel')
})

test('a member without access to a channel is led to the Discover page', async () => {
  const { studio, open, at } = await startWithNightly({ public: false })
  const luis = studio.world.member('Luis Ferreira', 'user')
  const page = await open(channels, { as: luis, at: at('distribution'), providers })
  await page.press('Continue to Discover')
  await page.seesNot('Access is Revoked')
})

test('a link to a missing track shows a message, and a link for a new member asks them to subscribe first', async () => {
  const { studio, open, comet, nightly, at } = await startWithNightly()
  const luis = studio.world.member('Luis Ferreira', 'user')
  const track = nightly.track('Desktop', comet.build())
  const page = await open(channels, { as: luis, at: `${at('distribution')}?trackId=no&play=true`, providers })
  await page.sees('Track not found.')
  await page.seesNot('Would you like to subscribe')
  await open(channels, { as: luis, at: `${at('distribution')}?trackId=${track.id}&play=true`, providers })
  await page.sees('Would you like to subscribe to Nightly?')
  await page.press('Decline')
  await page.seesNot('Would you like to subscribe')
})
