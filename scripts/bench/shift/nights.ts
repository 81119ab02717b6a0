import { readdir, stat } from 'node:fs/promises'
import path from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'

import { announcePlaytest } from '../../../studio/world/channel-news.ts'
import { untilSettled } from '../../../test/harness/use-screen.ts'
import type { Figure } from '../../bench.ts'
import type { BusyHub } from './busy-hub.ts'

const HOUR_MS = 60 * 60 * 1000
const OFFLINE_MS = 6000
const MINUTE_MS = 60_000

/** The laptop is closed in the evening. In the morning its session has expired, and the network needs a moment. */
export async function sleepOneNight({ open, pass, page, studio, comet, ada }: BusyHub): Promise<Figure[]> {
  const { row: playtest } = comet.playtest('Morning', 'in_progress').subscribe(ada)
  await open('/games/{Comet}/myBuilds')
  await untilSettled(page, studio)
  const connect = studio.faults.every('*', { drop: true })
  studio.dropEventSockets()
  studio.requests.length = 0
  await pass(8 * HOUR_MS)
  await sleep(OFFLINE_MS)
  connect()
  for (let second = 0; second < 60; second += 5) {
    await pass(5000)
    await sleep(500)
  }
  const { length } = studio.requests
  const counts = new Map<string, number>()
  for (const { method, path: to } of studio.requests) {
    const name = `${method} ${to}`
    counts.set(name, (counts.get(name) ?? 0) + 1)
  }
  announcePlaytest(studio.world, playtest)
  await page.getByRole('button', { name: /^Notification \d/ }).waitFor()
  return [
    { what: 'requests in the minute after eight hours asleep', value: length, unit: '', atMost: 100 },
    { what: '… of one kind', value: Math.max(...counts.values()), unit: '', atMost: 5 },
  ]
}

const NIGHTS = 7

async function sizeOf(folder: string): Promise<number> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true })
  const files = entries.filter((entry) => entry.isFile())
  const sizes = files.map(async ({ parentPath, name }) => (await stat(path.join(parentPath, name))).size)
  return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0)
}

/** Each night brings new builds, which must be installed before the next night. */
export async function sleepThroughWeek(busy: BusyHub): Promise<Figure[]> {
  const { open, pass, page, studio, ask, makeBuild, followed, weigh } = busy
  const folders = await ask('findFolders')
  const findInstalled = () => ask('findInstalled')
  const { size: keptCount } = new Set(await findInstalled())
  await open('/games/{Comet}/channels/distribution/{Followed}')
  await untilSettled(page, studio)
  const takeStock = async () => ({
    ...(await weigh()),
    folders: (await readdir(folders.builds)).length,
    storedMB: (await sizeOf(path.join(folders.own, 'app-storage'))) / 1e6,
    loggedMB: (await sizeOf(path.join(folders.own, 'log'))) / 1e6,
  })

  async function sleepThroughNight(night: number): Promise<void> {
    const builds = followed.map((track, at) => {
      const build = makeBuild(`Night ${night}, ${at}`, `3.${night}`, { [`night ${night}, ${at}.pak`]: 2000 })
      track.add(build)
      return build.id
    })
    for (let hour = 0; hour < 24; hour += 4) await pass(4 * HOUR_MS)
    async function isDone(): Promise<boolean> {
      const installed = await findInstalled()
      return builds.every((id) => installed.includes(id)) && installed.length === keptCount
    }
    for (let tries = 0; tries < 100 && !(await isDone()); tries++) {
      await pass(MINUTE_MS)
      await sleep(300)
    }
  }
  // The first night does not count, because it creates the files that the first update needs.
  await sleepThroughNight(0)
  const before = await takeStock()
  studio.requests.length = 0
  for (let night = 1; night <= NIGHTS; night++) await sleepThroughNight(night)
  const after = await takeStock()
  const newest = new Set(followed.map(({ row }) => row.builds[0]!.build_id))
  const now = await findInstalled()
  const downloads = studio.requests.filter(
    ({ method, path: to }) => method === 'GET' && to.includes('/storage/'),
  )
  const what = `${NIGHTS} nights with ${followed.length} updates each`
  return [
    {
      what: `${what}: tracks without their newest build`,
      value: newest.size - now.filter((id) => newest.has(id)).length,
      unit: '',
      atMost: 0,
    },
    {
      what: '… builds too many or too few',
      value: Math.abs(now.length - keptCount),
      unit: '',
      atMost: 0,
    },
    { what: '… folders left behind', value: after.folders - before.folders, unit: '', atMost: 0 },
    {
      what: '… files downloaded again',
      value: downloads.length - new Set(downloads.map(({ path: to }) => to)).size,
      unit: '',
      atMost: 0,
    },
    {
      what: '… growth of the logs a night',
      value: (after.loggedMB - before.loggedMB) / NIGHTS,
      unit: 'MB',
      atMost: 0.5,
    },
    {
      what: "… growth of the hub's own files a night",
      value: (after.storedMB - before.storedMB) / NIGHTS,
      unit: 'MB',
      atMost: 0.5,
    },
    {
      what: '… memory of the page a night',
      value: (after.pageMB - before.pageMB) / NIGHTS,
      unit: 'MB',
      atMost: 0.2,
    },
    { what: '… elements', value: after.nodes - before.nodes, unit: '', atMost: 500 },
  ]
}
