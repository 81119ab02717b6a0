import { expect, test, vi } from 'vitest'

import { solstenOf } from '../../studio/services/solsten.ts'
import { tenantOf } from '../../studio/services/tenant-manager.ts'
import { announcePlaytest } from '../../studio/world/channel-news.ts'
import { addFeedback } from '../../studio/world/feedback.ts'
import { addPlaySession } from '../../studio/world/play-sessions.ts'
import { channels } from '../channels/channels.tsx'
import { LATEST_STABLE_BUILDS_FETCH_INTERVAL } from '../channels/channel-frame/use-channel-tracks.ts'
import { providers } from '../channels/testing/installed-builds.ts'
import { WebSocketProvider } from '../page-shell/events/events.ts'
import { shortenPauses, startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { playtests } from './playtests.ts'

async function startWithPlaytest(state: 'upcoming' | 'completed' = 'upcoming') {
  const hub = await startScreenTest()
  const { world, requests, faults } = hub.studio
  const ada = world.member('Ada Brandt', 'admin')
  const comet = world.game('Comet')
  const friday = comet.playtest('Friday', state)
  friday.track('Desktop', comet.build())
  const openAs = (as: typeof ada, search = '') =>
    hub.open([channels, playtests], {
      as,
      at: `/games/${comet.id}/channels/playtest/${friday.id}${search}`,
      providers,
    })
  return { world, clock: hub.clock, requests, faults, ada, comet, friday, openAs }
}

test('an administrator starts a playtest, stops it, reads the feedback and archives it', async () => {
  const { world, faults, ada, friday, openAs } = await startWithPlaytest()
  friday.subscribe(ada, world.member('Luis Ferreira', 'user'))
  const page = await openAs(ada)
  faults.next('POST */playtests/start', { status: 400 })
  await page.press('Start Playtest')
  await page.sees('Failed to start playtest')
  await page.press('Start Playtest')
  faults.next('GET */playtest-reports/*', { status: 400 })
  await page.press('Stop Playtest')
  await page.press('Feedback')
  await page.sees('2 Feedbacks Received During Playtest')
  await page.press('Errors')
  await page.press('Refresh')
  await page.sees('Stability rate100%')
  await page.sees('Total sessions2')
  await page.press('Archive')
  await page.press('Yes')
  await page.find('Unarchive')
  expect(friday.row).toMatchObject({ archived: true, playtest: { state: 'completed' } })
})

test('new feedback appears after a refresh, in the same tab', async () => {
  const { world, ada, friday, openAs } = await startWithPlaytest('completed')
  friday.subscribe(ada)
  const page = await openAs(ada)
  await page.press('Feedback')
  await page.sees('0 Feedbacks Received During Playtest')
  const session = addPlaySession(world, world.builds[0]!, ada, { playtest_id: friday.id })
  addFeedback(world, session, { title: 'The ferry is late' })
  await page.press('Refresh page')
  await page.sees('The ferry is late')
})

test('a playtest cannot be started twice while the page waits for its new state', async () => {
  const { clock, requests, faults, ada, friday, openAs } = await startWithPlaytest()
  friday.subscribe(ada)
  const page = await openAs(ada)
  const start = await page.find('Start Playtest')
  const hasRead = (times: number) =>
    vi.waitFor(() =>
      expect(requests.filter(({ path }) => path.endsWith(`/channels/${friday.id}`))).toHaveLength(times),
    )
  await hasRead(1)
  faults.every(`GET */channels/${friday.id}`, { delayMs: 1000 })
  start.click()
  await hasRead(2)
  await clock.advance(1000)
  await vi.waitFor(() => expect(friday.row.playtest?.state).toBe('in_progress'))
  await hasRead(3)
  expect(start.getAttribute('aria-disabled')).toBe('true')
  await clock.advance(1000)
  await page.find('Stop Playtest')
})

test('no error shows when a colleague has started the playtest at the same moment', async () => {
  const { ada, friday, openAs } = await startWithPlaytest()
  friday.subscribe(ada)
  const page = await openAs(ada)
  await page.find('Start Playtest')
  Object.assign(friday.row.playtest!, { state: 'in_progress', start_time: new Date().toISOString() })
  await page.press('Start Playtest')
  await page.find('Stop Playtest')
  await page.seesNot('Failed to start playtest')
})

test('a playtest that a colleague has already stopped keeps its end time', async () => {
  const { ada, friday, openAs, requests } = await startWithPlaytest()
  friday.subscribe(ada)
  const playtest = friday.row.playtest!
  Object.assign(playtest, { state: 'in_progress', start_time: new Date().toISOString() })
  const page = await openAs(ada)
  await page.find('Stop Playtest')
  Object.assign(playtest, { state: 'completed', end_time: new Date().toISOString() })
  await page.press('Stop Playtest')
  await page.press('Archive')
  expect(requests.filter(({ path }) => path.endsWith('/playtests/stop'))).toEqual([])
  await page.seesNot('Failed to stop playtest')
})

test('the tracks of a scheduled playtest appear as soon as it is upcoming', async () => {
  const hub = await startScreenTest()
  const { world } = hub.studio
  const ada = world.member('Ada Brandt', 'admin')
  const comet = world.game('Comet')
  const friday = comet.playtest('Friday', 'open').subscribe(ada)
  const page = await hub.open([channels, playtests], {
    as: ada,
    at: `/games/${comet.id}/channels/playtest/${friday.id}`,
    providers: [...providers, WebSocketProvider],
  })
  await page.sees('No tracks captured from the distribution channel')
  shortenPauses(2000)
  friday.track('Desktop', comet.build())
  friday.row.playtest!.state = 'upcoming'
  announcePlaytest(world, friday.row)
  await page.sees('Start Playtest')
  // The page also polls its tracks every 30 seconds. The event must be faster.
  const soon = { timeout: LATEST_STABLE_BUILDS_FETCH_INTERVAL / 2 }
  await vi.waitFor(() => expect(document.body.textContent).toContain('Desktop'), soon)
})

test('a member who joins a playtest by a link cannot start it, and is told when the linked track is missing', async () => {
  const { world, openAs } = await startWithPlaytest()
  const luis = world.member('Luis Ferreira', 'user')
  const page = await openAs(luis, '?play=true&trackId=gone')
  await page.sees('Track not found.')
  await page.press('Subscribe')
  await page.sees('1 Playtesters')
  await page.sees('Luis Ferreira')
  await page.seesNot('Start Playtest')
})

test('players are found by name and by persona', async () => {
  const { world, ada, comet, friday, openAs } = await startWithPlaytest()
  const [joanna, bram] = [world.member('Joanna Reed'), world.member('Bram Annels')]
  friday.subscribe(ada, joanna, bram)
  Object.assign(tenantOf(world).featureFlags, { solsten: true })
  const solsten = solstenOf(world)
  solsten.companyId = world.namespace
  solsten.answered.add(joanna.userId)
  solsten.games.set(comet.id, {
    partner: 'kelvo',
    external_company_id: world.namespace,
    external_game_id: comet.id,
    dashboard_id: 'dashboard-1',
    genre_id: 'genre-1',
  })
  const page = await openAs(ada, '?search=ANN')
  await page.sees('Selected genre:Cosy exploration')
  await page.sees('Joanna Reed')
  await page.sees('Bram Annels')
  await page.seesNot('Take questionnaire')

  await page.press('Persona: All')
  await page.press('Explorer')
  await page.seesNot('Bram Annels')
  await page.types('Search player name', '')
  await page.press('Persona: Explorer')
  await page.press('undefined')
  await page.seesNot('Joanna Reed')
  await page.sees('Bram Annels')
})
