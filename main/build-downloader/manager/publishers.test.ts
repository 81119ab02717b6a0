import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import type { MappedPublication } from '../../../shared/bridge/channels.ts'
import { makeMappedChannelSubscriber } from '../../../shared/bridge/client.ts'
import { DownloadManagerChannels } from '../../../shared/installers/download-manager-channels.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import { manualClock } from '../../../test/clock.ts'
import { makeMainBridge } from '../../bridge/bridge.ts'
import { memoryShell } from '../../shell/memory/memory-shell.ts'
import { DownloadManagerPathsHelper } from '../stores/paths.ts'
import { makeProgressCache } from '../stores/progress-cache.ts'
import { makeControls } from './controls.ts'
import { makeDownloadStates } from './download-states.ts'
import { makeManagerEvents } from './manager-events.ts'
import { makeManagerLocks } from './manager-locks.ts'
import { makePublishers } from './publishers.ts'

let folder = ''
beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'publishers-'))
})
let endWrites: () => Promise<unknown>
afterEach(async () => {
  await endWrites()
  await rm(folder, { recursive: true, force: true })
})

const progress = (appVersion: string): ProgressRecord => ({
  status: 'installing',
  buildId: 'b',
  appVersion,
  obsoleteFiles: {},
  files: {},
})

async function openPage() {
  const clock = manualClock()
  const paths = DownloadManagerPathsHelper.make({
    getAppDataDir: () => folder,
    getUserDataBuildDir: () => folder,
  })
  const controls = ['a', 'b'].map((controlId) => ({ controlId, appDirectory: path.join(folder, controlId) }))
  const controlMap = { map: Object.fromEntries(controls.map((control) => [control.controlId, control])) }
  const [events, locks, progressCache] = [
    makeManagerEvents(),
    makeManagerLocks(),
    makeProgressCache({ clock }),
  ]
  const known = makeControls({ paths, controlMap, events, clock })
  const { summarizeProgress } = makeDownloadStates({ controls: known, locks, progressCache })
  const state = { events, locks, progressCache, summarizeProgress, ...known }
  endWrites = () => Promise.all(controls.map(progressCache.endWrites))
  const shell = memoryShell({ userData: folder })
  const bridge = makeMainBridge(shell.channel)
  makePublishers(bridge, state, clock)
  await shell.createWindow({ show: true, background: 'black' }).load()
  /** One subscriber for several controls, as in a page. Each list of ids that it sends replaces the previous one. */
  function watch<Payload>(publication: MappedPublication<Payload>) {
    const subscriber = makeMappedChannelSubscriber(shell.connectPage(), publication)
    return (id: string) => {
      const heard: Payload[] = []
      subscriber.subscribe(id, (payload) => heard.push(payload))
      return heard
    }
  }
  return { clock, state, watch, controls }
}

test('each control gets at most two status updates a second, and a page that starts to watch gets one at once', async () => {
  const { clock, state, watch, controls } = await openPage()
  const watchStatus = watch(DownloadManagerChannels.installationStatus)
  const versionsOf = (id: string) => {
    const heard = watchStatus(id)
    return () => heard.map(({ summary }) => summary?.appVersion)
  }
  const sync = (version: string) => {
    for (const control of controls) void state.progressCache.sync(control, progress(version))
  }
  const first = versionsOf('a')
  await clock.advance(0)
  for (let version = 1; version <= 10; version++) sync(String(version))
  await clock.advance(499)
  expect(first()).toEqual(['1'])
  const second = versionsOf('b')
  await clock.advance(0)
  expect(second()).toEqual(['10'])
  await clock.advance(1)
  sync('11')
  await clock.advance(0)
  expect([first().at(-1), second().at(-1)]).toEqual(['11', '11'])
})

test('the newest update of each verification is always published, whatever others are running', async () => {
  const { clock, state, watch } = await openPage()
  const heard = ['a', 'b'].map(watch(DownloadManagerChannels.verificationStatus))
  await clock.advance(0)
  for (let checked = 1; checked <= 30; checked++) {
    for (const controlId of ['a', 'b']) {
      state.events.verification.emit('update', { controlId, status: { checked, total: 30 } })
    }
    await clock.advance(1)
  }
  await clock.advance(200)
  const seen = heard.map((updates) => updates.map(({ checked }) => checked))
  expect(seen.map((counts) => counts.at(-1))).toEqual([30, 30])
  expect(seen.flat().length).toBeLessThan(6)
})

test('every change of a control is published, also when a lock is taken or released', async () => {
  const { clock, state, watch, controls } = await openPage()
  const [control] = controls as [(typeof controls)[0]]
  const activity = watch(DownloadManagerChannels.activity)('a')
  await clock.advance(0)
  const { executingMap, installMap, verifyMap, uninstallMap, installationPreparationMap } = state.locks
  const work = () => Promise.resolve()
  const changes: [string, number, () => unknown][] = [
    ['execution', 2, () => executingMap.run('a', { controlId: 'a' } as never, work)],
    ['install', 2, () => installMap.run('a', null as never, work)],
    ['verification', 2, () => verifyMap.run('a', null as never, work)],
    ['uninstall', 2, () => uninstallMap.run('a', null as never, work)],
    ['preparation', 2, () => installationPreparationMap.run('a', null as never, work)],
    ['other', 1, () => state.events.arbitraryActivityChange.emit('change', { controlId: 'a' })],
    ['first record', 1, () => void state.progressCache.sync(control, progress('1'))],
    ['next record', 0, () => void state.progressCache.sync(control, progress('2'))],
    ['no record', 1, () => state.progressCache.clear(control)],
    ['saved', 1, () => state.saveControl(control)],
    ['removed', 1, () => state.removeControl('a')],
  ]
  const heard: [string, number][] = []
  for (const [name, , change] of changes) {
    const before = activity.length
    await change()
    await clock.advance(0)
    heard.push([name, activity.length - before])
  }
  expect(heard).toEqual(changes.map(([name, words]) => [name, words]))
})

test('the progress of an install is published even between two saves of its record', async () => {
  const { clock, state, watch } = await openPage()
  const heard = watch(DownloadManagerChannels.installationStatus)('a')
  await clock.advance(0)
  state.events.installation.emit('syncUI', { controlId: 'a', progress: progress('1') })
  await clock.advance(0)
  expect(heard).toMatchObject([{ summary: { appVersion: '1' } }])
})

test('a page that watches a preparation learns how many files are done', async () => {
  const { clock, state, watch } = await openPage()
  const heard = watch(DownloadManagerChannels.installationPreparation)('a')
  await clock.advance(0)
  for (const done of [1, 2]) {
    state.events.installationPreparation.emit('prepare', { controlId: 'a', data: { done, all: 9 } })
  }
  await clock.advance(0)
  expect(heard).toEqual([{ done: 1, all: 9 }])
})
