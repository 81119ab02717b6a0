import { setTimeout as sleep } from 'node:timers/promises'

import { announcePlaytest } from '../../../studio/world/channel-news.ts'
import { pressFirst, untilSettled } from '../../../test/harness/use-screen.ts'
import type { Figure } from '../../bench.ts'
import { watchPageWork } from '../../page-work.ts'
import { BETWEEN, CARDS_PAGE, FOLLOWED } from './busy-hub.ts'
import type { BusyHub } from './busy-hub.ts'

const IDLE_MS = 30_000
const A_MINUTE = 60_000 / IDLE_MS
const idlePages = [
  '/games/{Comet}/channels/discover',
  '/games/{Comet}/myBuilds',
  '/games/{Comet}/devices/ps5Manager',
  // This page reads its tracks every 30 seconds, in ten requests, together with the records of their builds.
  CARDS_PAGE,
]

/** Measures the idle hub, first with its window visible, then minimized. */
export async function measureIdleHub({ open, go, page, studio, countToolRuns }: BusyHub): Promise<Figure[]> {
  const workMs = await watchPageWork(page)
  async function rest(where: string, mostRequests: number): Promise<Figure[]> {
    // On a busy machine, the first check of 300 builds takes a while.
    for (let asked = -1, tries = 0; asked !== studio.requests.length && tries < 6; tries++) {
      asked = studio.requests.length
      await untilSettled(page, studio)
    }
    const beforeMs = await workMs()
    studio.requests.length = 0
    await sleep(IDLE_MS)
    const requests = studio.requests.length * A_MINUTE
    const worked = ((await workMs()) - beforeMs) * A_MINUTE
    return [
      // The newest builds of the tracks are read once a minute, but may be read twice within the measured time.
      {
        what: `${where}: requests a minute`,
        value: requests,
        unit: '',
        atMost: mostRequests + A_MINUTE * FOLLOWED,
      },
      { what: '… CPU time of the page a minute', value: worked, unit: 'ms', atMost: 600 },
    ]
  }
  await open(BETWEEN)
  await pressFirst(page, 'AI Assistant')
  const figures: Figure[] = []
  for (const address of idlePages) {
    await go(address)
    figures.push(...(await rest(`nobody touches ${address}`, 32)))
  }
  await go('/games/{Comet}/devices/ps5Manager')
  await untilSettled(page, studio)
  await page.getByRole('button', { name: 'Minimize', exact: true }).click()
  await sleep(1000)
  const before = await countToolRuns()
  figures.push(...(await rest('nobody sees it', 0)))
  const runs = (await countToolRuns()) - before
  return [...figures, { what: "… runs of the vendors' tools", value: runs, unit: '', atMost: 0 }]
}

const EVENTS = 500

/** The studio reports the progress of a playtest that the member follows, hundreds of times. */
export async function receiveEvents({ open, page, studio, comet, ada, weigh }: BusyHub): Promise<Figure[]> {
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
  // Makes sure that the page has received the events: ignoring them would cost nothing.
  await page.getByRole('button', { name: /^Notification \d{2}/ }).waitFor()
  const after = await weigh()
  return [
    { what: `one of ${EVENTS} events: CPU time of the page`, value: worked / EVENTS, unit: 'ms', atMost: 10 },
    { what: '… memory of the page for all', value: after.pageMB - before.pageMB, unit: 'MB', atMost: 1 },
  ]
}
