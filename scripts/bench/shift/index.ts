/**
 * A long shift, in minutes: a member goes through all screens again and again, leaves the hub alone, and sleeps through
 * a week of automatic updates. `SHIFT_ROUNDS=100 npm run bench -- shift` looks for leaks that are small.
 */
import { setTimeout as sleep } from 'node:timers/promises'

import type { Page } from 'playwright-core'

import { hostPlatform } from '../../../studio/sample/platforms.ts'
import { screens } from '../../../test/page/screens.ts'
import { announcePlaytest } from '../../../studio/world/channel-news.ts'
import { pressFirst, untilSettled } from '../../../test/harness/use-screen.ts'
import type { Figure } from '../../bench.ts'
import { watchPageWork } from '../../page-work.ts'
import { startBusyHub } from './busy-hub.ts'
import type { BusyHub, Weight } from './busy-hub.ts'

async function withBusyHub(
  measure: (busy: BusyHub) => Promise<Figure[]>,
  options?: Parameters<typeof startBusyHub>[0],
): Promise<Figure[]> {
  const busy = await startBusyHub(options)
  try {
    return await measure(busy)
  } finally {
    await busy.stop()
  }
}

const ROUNDS = Number(process.env['SHIFT_ROUNDS'] ?? 3)
/** After these, everything has been loaded and is as large as it gets. */
const FIRST_ROUNDS = 2
const BETWEEN = '/games/{Comet}/access'
const CARDS_PAGE = '/games/{Comet}/channels/distribution/{Long day}'

async function closeDialogs(page: Page): Promise<void> {
  await page.keyboard.press('Escape')
  const dialog = page.getByRole('dialog').last()
  while ((await dialog.count()) > 0) {
    await dialog
      .getByRole('button', { name: /^(Close|Cancel)$/ })
      .first()
      .click()
  }
}

async function goRound({ page, studio, go }: BusyHub): Promise<void> {
  for (const [address, ...presses] of [...screens, [CARDS_PAGE] as const]) {
    // A page that is open already keeps its tabs as they are.
    await go(BETWEEN)
    await untilSettled(page, studio, { quietMs: 50 })
    await go(address)
    await untilSettled(page, studio, { quietMs: 50 })
    for (const name of presses) await pressFirst(page, name)
    if (presses.length > 0) await untilSettled(page, studio)
    await closeDialogs(page)
  }
  await go(BETWEEN)
  await untilSettled(page, studio)
  studio.requests.length = 0
}

const findLeaks = () =>
  withBusyHub(async (busy) => {
    await busy.open(BETWEEN)
    for (let round = 0; round < FIRST_ROUNDS; round++) await goRound(busy)
    const before = await busy.weigh()
    for (let round = 0; round < ROUNDS; round++) await goRound(busy)
    const after = await busy.weigh()
    const grownBy = (what: keyof Weight) => (after[what] - before[what]) / ROUNDS
    return [
      {
        what: 'a round through all screens leaves behind: elements',
        value: grownBy('nodes'),
        unit: '',
        atMost: 50,
      },
      { what: '… listeners', value: grownBy('listeners'), unit: '', atMost: 10 },
      { what: '… memory of the page', value: grownBy('pageMB'), unit: 'MB', atMost: 0.5 },
      { what: '… memory of the main process', value: grownBy('mainMB'), unit: 'MB', atMost: 0.5 },
      { what: '… timers', value: grownBy('timers'), unit: '', atMost: 0.5 },
      { what: '… open files', value: grownBy('files'), unit: '', atMost: 0.5 },
    ]
  })

const IDLE_MS = 30_000
const A_MINUTE = 60_000 / IDLE_MS
const idlePages = [
  '/games/{Comet}/channels/discover',
  '/games/{Comet}/myBuilds',
  '/games/{Comet}/devices/ps5Manager',
  '/games/{Harbor Lights}/crash/issue',
  // It reads its tracks every half a minute.
  CARDS_PAGE,
]

const restOn = () =>
  withBusyHub(async ({ open, go, page, studio }) => {
    const workMs = await watchPageWork(page)
    async function rest(where: string, mostRequests: number): Promise<Figure[]> {
      await untilSettled(page, studio)
      const beforeMs = await workMs()
      studio.requests.length = 0
      await sleep(IDLE_MS)
      const requests = studio.requests.length * A_MINUTE
      const worked = ((await workMs()) - beforeMs) * A_MINUTE
      return [
        { what: `${where}: requests a minute`, value: requests, unit: '', atMost: mostRequests },
        { what: '… work of the page a minute', value: worked, unit: 'ms', atMost: 600 },
      ]
    }
    await open(BETWEEN)
    await pressFirst(page, 'AI Assistant')
    const figures: Figure[] = []
    for (const address of idlePages) {
      await go(address)
      figures.push(...(await rest(`nobody touches ${address}`, 25)))
    }
    await page.getByRole('button', { name: 'Minimize', exact: true }).click()
    return [...figures, ...(await rest('nobody sees it', 0))]
  })

const EVENTS = 500

/** The studio tells again and again how a playtest goes on that the member follows. */
const hearNews = () =>
  withBusyHub(async ({ open, page, studio, comet, ada, weigh }) => {
    const { row: playtest } = comet.playtest('Evening', 'in_progress').subscribe(ada)
    await open('/games/{Comet}/channels/discover')
    await untilSettled(page, studio)
    const workMs = await watchPageWork(page)
    const before = await weigh()
    const beforeMs = await workMs()
    for (let event = 0; event < EVENTS; event++) {
      announcePlaytest(studio.world, playtest)
      await sleep(20)
    }
    await untilSettled(page, studio)
    const worked = (await workMs()) - beforeMs
    // What is not heard costs nothing.
    await page.getByRole('button', { name: /^Notification \d{2}/ }).waitFor()
    const after = await weigh()
    return [
      { what: `one of ${EVENTS} events: work of the page`, value: worked / EVENTS, unit: 'ms', atMost: 10 },
      { what: '… memory of the page for all', value: after.pageMB - before.pageMB, unit: 'MB', atMost: 5 },
    ]
  })

const NIGHTS = 7
const NIGHT_MS = 24 * 60 * 60 * 1000
/** What is asked once a minute must not be skipped for too long. */
const STEP_MS = 5 * 60 * 1000

/** Each night brings a new build, which must be installed before the next one. */
const sleepThroughWeek = () =>
  withBusyHub(
    async ({ open, page, studio, comet, ada, weigh }) => {
      const build = (name: string) => comet.build({ name, platform: hostPlatform, playable: true })
      const nights = comet.channel('Nights').subscribe(ada)
      const track = nights.track('Desktop', build('Night 0'))
      await page.clock.install()
      await open('/games/{Comet}/channels/distribution/{Nights}')
      await pressFirst(page, 'Download')
      await pressFirst(page, 'Download anyway')
      await page.getByText('Build size').waitFor()
      await page.getByRole('dialog').getByRole('button', { name: 'Download', exact: true }).click()
      await page.getByRole('button', { name: 'Play', exact: true }).waitFor()

      const before = await weigh()
      studio.requests.length = 0
      for (let night = 1; night <= NIGHTS; night++) {
        track.add(build(`Night ${night}`))
        for (let sleptMs = 0; sleptMs < NIGHT_MS; sleptMs += STEP_MS) await page.clock.fastForward(STEP_MS)
        await page.getByText(`Night ${night}`).waitFor()
        await page.getByRole('button', { name: 'Play', exact: true }).waitFor()
      }
      const after = await weigh()
      return [
        {
          what: `${NIGHTS} nights of automatic updates: requests each time the hub looks`,
          value: (studio.requests.length * STEP_MS) / (NIGHTS * NIGHT_MS),
          unit: '',
          atMost: 10,
        },
        { what: '… memory of the page', value: after.pageMB - before.pageMB, unit: 'MB', atMost: 5 },
        { what: '… elements', value: after.nodes - before.nodes, unit: '', atMost: 500 },
      ]
    },
    { hasDevkits: false },
  )

export default [findLeaks, restOn, hearNews, sleepThroughWeek]
