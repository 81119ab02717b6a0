import { expect, test, vi } from 'vitest'

import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { UpdateState } from '../../../shared/frame/updater/channels.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import { makeUpdaterCore } from './core.ts'
import { createManifestMac, makeMacFlow } from './mac-flow.ts'
import type { MacUpdateInfo, MacUpdater } from './mac-updater.ts'
import { makeSelfUpdaterWrapper } from './self-updater.ts'

const { appVars } = await startTestHub({ platform: 'darwin' }).then(async (hub) => {
  await hub.stop()
  return hub.hub
})

const info = (version: string): MacUpdateInfo => ({
  version,
  files: [
    { url: 'hub.dmg', sha512: 'AAAA' },
    { url: 'hub.zip', sha512: Buffer.alloc(64).toString('base64') },
  ],
})

function setUp() {
  const events: MacUpdater['events'] = new BaseAppEvent()
  const calls: string[] = []
  const answers: { check: () => Promise<MacUpdateInfo | null>; download: () => Promise<void> } = {
    check: async () => {
      events.emit('available', info('1.12.0'))
      return info('1.12.0')
    },
    download: async () => void events.emit('downloaded', info('1.12.0')),
  }
  const core = makeUpdaterCore()
  let tried: string | null = null
  const updater = makeSelfUpdaterWrapper({
    core,
    mode: 'default',
    mayQuit: async () => true,
    lastAttempt: { keep: async (digest) => void (tried = digest), take: async () => tried },
    flow: makeMacFlow({
      core,
      appVars,
      selfUpdateUrl: 'https://updates.example/mac',
      async loadMacUpdater(url) {
        calls.push(`load ${url}`)
        return {
          events,
          check: () => answers.check(),
          download: (signal) =>
            Promise.race([
              answers.download(),
              new Promise<void>((_, reject) =>
                signal.addEventListener('abort', () => reject(new Error('cancelled'))),
              ),
            ]),
          quitAndInstall: () => void calls.push('install'),
        }
      },
    }),
    fetchLatestManifest: () => Promise.reject(new Error('unused')),
    relaunchApp: () => Promise.resolve(),
  })
  const signs: string[] = []
  core.events.subscribe('error', ({ load }) => signs.push(load.sign))
  return { answers, calls, events, signs, updater }
}

test('the second file of the feed is the update', () => {
  expect(createManifestMac(info('1.12.0'), appVars)).toEqual([
    {
      arch: 'universal',
      platform: 'darwin',
      version: '1.12.0',
      fileName: 'hub.zip',
      checksum: { alg: 'sha512', hex: '0'.repeat(128) },
    },
    {
      currentVersion: '1.11.0',
      latestGreaterThanCurrent: true,
      differentLatestAvailable: true,
      differentBuildConfigurationNumber: true,
    },
  ])
  expect(createManifestMac({ version: '1.12.0', files: [] }, appVars)).toEqual([null])
})

test('the updater of macOS goes through the same states as that of Windows', async () => {
  const { calls, events, updater } = setUp()
  const states: UpdateState['kind'][] = []
  updater.events.subscribe('stateChange', ({ kind }) => states.push(kind))
  const progress: unknown[] = []
  updater.events.subscribe('downloadProgress', (step) => progress.push(step))
  expect(await updater.checkForUpdate()).toMatchObject([{ version: '1.12.0' }, {}])
  expect(await updater.downloadUpdate()).toBeNull()
  events.emit('progress', { total: 9, transferred: 3, percent: 33 } as { total: number; transferred: number })
  expect(states).toEqual(['CHECKING_FOR_UPDATE', 'IDLE', 'IDLE', 'DOWNLOADING_UPDATE', 'UPDATE_DOWNLOADED'])
  expect(progress).toEqual([{ total: 9, transferred: 3 }])
  await updater.quitAndInstall()
  expect(await updater.quitAndInstall()).toBeNull()
  expect(calls).toEqual(['load https://updates.example/mac', 'install', 'install'])
})

test('after a check without an update nothing is downloaded, and another check is possible', async () => {
  const { answers, events, updater } = setUp()
  answers.check = async () => {
    events.emit('notAvailable', null)
    return info('1.11.0')
  }
  expect(await updater.checkForUpdate()).toMatchObject([{}, { latestGreaterThanCurrent: false }])
  expect(await updater.downloadUpdate()).toBeNull()
  // With updates that differ only in their build number, the page would otherwise wait for a download that the
  // platform never starts.
  expect(updater.getState()).toEqual({ kind: 'UPDATE_NOT_AVAILABLE' })
  answers.check = async () => null
  expect(await updater.checkForUpdate()).toMatchObject({
    load: { sign: 'CheckUpdateUnknownError', data: null },
  })
  expect(updater.getState().kind).toBe('UPDATE_NOT_AVAILABLE')
  expect(await updater.checkForUpdate()).not.toBeNull()
})

test('a check or download that has failed or was cancelled can be repeated', async () => {
  const { answers, signs, updater } = setUp()
  const { check } = answers
  answers.check = () => Promise.reject(new Error('offline'))
  expect(await updater.checkForUpdate()).toMatchObject({
    load: { sign: 'CheckUpdateNetworkError', data: { message: 'offline' } },
  })
  expect(signs).toEqual(['CheckUpdateUnknownError'])
  expect(updater.getState()).toEqual({ kind: 'IDLE', manifestResult: null })

  answers.check = check
  const manifestResult = await updater.checkForUpdate()
  const { download } = answers
  answers.download = () => new Promise(() => {})
  const printed = vi.spyOn(console, 'error').mockImplementation(() => {})
  const downloading = updater.downloadUpdate()
  updater.cancelUpdate()
  await downloading
  printed.mockRestore()
  expect(updater.getState()).toEqual({ kind: 'IDLE', manifestResult })
  answers.download = download
  await updater.downloadUpdate()
  expect(updater.getState().kind).toBe('UPDATE_DOWNLOADED')
})
