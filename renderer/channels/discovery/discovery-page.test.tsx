import { beforeEach, expect, test, vi } from 'vitest'

import { PENDING_LINK_KEY } from '../../foundation/state/state.ts'
import { LinkFollower, links } from '../../page-shell/links/links.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { channels } from '../channels.tsx'

/** There is no layout in these tests, and a list without height would show no cards. */
beforeEach(() => {
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(4000)
  localStorage.clear()
  return () => vi.restoreAllMocks()
})

async function startWithComet() {
  const hub = await startScreenTest()
  const ada = hub.studio.world.member('Ada Brandt', 'admin')
  const luis = hub.studio.world.member('Luis Ferreira', 'user')
  const comet = hub.studio.world.game('Comet')
  const discover = `/games/${comet.id}/channels/discover`
  const openDiscovery = () =>
    hub.open([channels, links], { as: luis, at: discover, providers: [LinkFollower] })
  return { ...hub, ada, luis, comet, openDiscovery }
}

const cards = () =>
  [...document.querySelectorAll('article')].map((card) => card.querySelector('b')?.textContent)

test('a member finds a channel with the filters and subscribes to it', async () => {
  const { comet, openDiscovery } = await startWithComet()
  comet.channel('Nightly')
  comet.channel('Old engine', { archived: true })
  comet.playtest('Boss fight', 'upcoming')
  comet.playtest('Storm', 'completed')
  const page = await openDiscovery()
  await page.sees('Nightly')
  await page.press('Select status')
  await page.press('Upcoming')
  await vi.waitFor(() => expect(cards()).toEqual(['Boss fight']))
  await page.sees('Channel: Playtest')
  await page.press('Archived')
  await page.press('Channel: Playtest')
  await page.press('All')
  await vi.waitFor(() => expect(cards()).toEqual(['Old engine']))

  // The next visit starts with the last filters.
  await openDiscovery()
  await page.sees('Status: Archived')
  await page.press('Status: Archived')
  await page.press('Archived')
  await vi.waitFor(() => expect(cards()).toEqual(['Boss fight', 'Nightly', 'Storm']))
  document.querySelectorAll<HTMLElement>('article')[1]!.querySelector('button')!.click()
  await page.sees('You have subscribed!')
  await vi.waitFor(() =>
    expect(document.querySelector('aside [aria-current=page]')?.textContent).toBe('Nightly'),
  )
})

test('a search without a result does not say that the game has no channels', async () => {
  const { comet, openDiscovery } = await startWithComet()
  const page = await openDiscovery()
  await page.sees('No channels')
  comet.channel('Nightly')
  await page.types('Search', 'Weekly')
  await page.sees('No results found')
})

test('a channel that a colleague has deleted disappears from the list when a member tries to subscribe', async () => {
  const { studio, comet, openDiscovery } = await startWithComet()
  comet.channel('Nightly')
  const weekly = comet.channel('Weekly')
  const page = await openDiscovery()
  await page.sees('Weekly')
  studio.world.channels = studio.world.channels.filter((channel) => channel !== weekly.row)
  document.querySelectorAll<HTMLElement>('article')[1]!.querySelector('button')!.click()
  await vi.waitFor(() => expect(cards()).toEqual(['Nightly']))
})

test('a list that failed to load can be refreshed', async () => {
  const { studio, comet, openDiscovery } = await startWithComet()
  comet.channel('Nightly')
  studio.faults.next('GET */discovers', { status: 400 })
  const page = await openDiscovery()
  await page.press('Refresh')
  await vi.waitFor(() => expect(cards()).toEqual(['Nightly']))
})

test('when all channels of a page are hidden, the next ones show', async () => {
  const { luis, comet, openDiscovery } = await startWithComet()
  for (let at = 10; at < 35; at++) comet.channel(`A ${at}`).subscribe(luis)
  comet.channel('Zebra')
  const page = await openDiscovery()
  await page.sees('A 10')
  document.querySelector<HTMLElement>('[role=switch]')!.click()
  await vi.waitFor(() => expect(cards()).toEqual(['Zebra']))
})

test('a shared link asks once whether the member wants to subscribe, or opens the channel if they already have', async () => {
  const { ada, luis, comet, openDiscovery, openLink } = await startWithComet()
  const nightly = comet.channel('Nightly')
  const secret = comet.channel('Secret', { public: false, created_by: ada.userId })
  const weekly = comet.channel('Weekly')
  weekly.subscribe(luis)
  const page = await openDiscovery()
  await page.sees('Nightly')
  const share = (channelId: string) =>
    openLink(`kelvo-hub://redirect-page/games/${comet.id}/channels/${channelId}?share=true`)
  const isForgotten = () => vi.waitFor(() => expect(localStorage.getItem(PENDING_LINK_KEY)).toBe('null'))

  share(nightly.id)
  await page.sees('Invitation To Subscribe To Channel')
  await page.press('Cancel')
  await isForgotten()
  share(secret.id)
  await page.sees('Access Restricted')
  await page.press('Close')
  await isForgotten()
  share('gone')
  await page.sees('Channel not found.')
  await isForgotten()
  const leadsTo = (name: string) =>
    vi.waitFor(() => expect(document.querySelector('aside [aria-current=page]')?.textContent).toBe(name))
  share(weekly.id)
  await leadsTo('Weekly')
  await isForgotten()
  share(nightly.id)
  await page.sees('Invitation To Subscribe To Channel')
  const answers = [...document.querySelectorAll<HTMLElement>('[aria-modal] button')]
  answers.find(({ textContent }) => textContent === 'Subscribe')!.click()
  await leadsTo('Nightly')
})
