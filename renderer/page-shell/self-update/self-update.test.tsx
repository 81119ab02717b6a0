import { expect, test, vi } from 'vitest'

import { CheckUpdateNetworkError } from '../../../shared/frame/updater/errors.ts'
import type { LatestManifestDifference } from '../../../shared/frame/updater/manifest.ts'
import { offerUpdate } from '../../../studio/services/hub-updates.ts'
import { ActionAppProxy } from '../../foundation/proxies/proxies.ts'
import { changeAppSetting } from '../../foundation/state/state.ts'
import { shortenPauses, startScreenTest } from '../testing/screen-test.tsx'
import { describeUpdate } from './hub-update.ts'
import type { UpdatePhase, UpdaterRecord } from './hub-update.ts'
import { chooseStep, SelfUpdateGate } from './self-update-gate.tsx'

const same = {
  currentVersion: '1.11.0',
  latestGreaterThanCurrent: false,
  differentLatestAvailable: false,
  differentBuildConfigurationNumber: false,
}
const idle = (difference: Partial<LatestManifestDifference>): UpdaterRecord => {
  const manifest = { arch: '', platform: '', fileName: '', version: '2.0.0', checksum: { alg: '', hex: '' } }
  return {
    updaterState: { kind: 'IDLE', manifestResult: [manifest, { ...same, ...difference }] },
    downloadProgress: null,
    error: null,
  }
}

test.each([
  [{ differentLatestAvailable: true, latestGreaterThanCurrent: true }, 'default', 'available'],
  [{ differentLatestAvailable: true }, 'default', 'upToDate'],
  [{ differentBuildConfigurationNumber: true }, 'default', 'upToDate'],
  [{ differentBuildConfigurationNumber: true }, 'build_config_number', 'available'],
] as const)(
  'for a release that differs by %j, a hub with the update mode %s is: %s',
  (difference, mode, phase) => {
    expect(describeUpdate(idle(difference), mode).phase).toBe(phase)
  },
)

test.each([
  [{ total: 200, transferred: 50 }, 0.25],
  [{ total: 200, transferred: 0 }, null],
  [{ total: 1, transferred: 1 }, null],
  [{ total: null, transferred: 50 }, null],
])('the progress of the download %j is %s', (downloadProgress, fraction) => {
  expect(describeUpdate({ ...idle({}), downloadProgress }, 'default').fraction).toBe(fraction)
})

const failure = CheckUpdateNetworkError.make(null)

test.each<[UpdatePhase, typeof failure | null, boolean | null, string]>([
  ['unknown', null, false, 'wait'],
  ['unsupported', null, null, 'pass'],
  ['unchecked', null, null, 'wait'],
  ['unchecked', null, false, 'check'],
  ['unchecked', failure, false, 'wait'],
  ['upToDate', null, false, 'pass'],
  ['downloaded', null, false, 'install'],
  ['downloaded', null, true, 'pass'],
])(
  'an update that is %s, with the error %j and skipped: %s, leads to the step: %s',
  (phase, error, isSkipped, step) => {
    expect(chooseStep({ phase, error, version: null, fraction: null }, isSkipped)).toBe(step)
  },
)

test('a hub that starts before the network is there opens once it is', async () => {
  shortenPauses(60_000)
  const { studio, open } = await startScreenTest({ platform: 'win32' })
  const heal = studio.faults.every('GET /updates/*/latest.json', { drop: true })
  const page = await open(<p>The hub</p>, { as: studio.world.member('Ada Brandt'), gates: [SelfUpdateGate] })
  await page.sees('Update failed.')
  heal()
  await page.sees('The hub')
})

test.each([
  ['cannot be installed', { LocalAppData: '' }, {}],
  ['never arrives whole', {}, { corrupt: true }],
])('a hub whose update %s opens after a while by itself', async (_what, env, fault) => {
  shortenPauses(120_000)
  const { studio, open } = await startScreenTest({ platform: 'win32', env })
  offerUpdate(studio.world, '1.12.0')
  studio.faults.every('GET /updates/*/KelvoHub*', fault)
  const page = await open(<p>The hub</p>, { as: studio.world.member('Ada Brandt'), gates: [SelfUpdateGate] })
  await page.sees('The hub')
})

test('a page that reloads during an upload postpones the update', async () => {
  const { studio, open } = await startScreenTest({ platform: 'win32' })
  offerUpdate(studio.world, '1.12.0')
  vi.spyOn(ActionAppProxy, 'isBusy').mockResolvedValueOnce(true)
  const page = await open(<p>The hub</p>, { as: studio.world.member('Ada Brandt'), gates: [SelfUpdateGate] })
  await page.sees('The hub')
})

test('members can skip a failed update, and are notified later when it is available', async () => {
  const { studio, shell, open } = await startScreenTest({ platform: 'win32' })
  const ada = studio.world.member('Ada Brandt')
  studio.faults.next('GET /updates/*/latest.json', { status: 503 })
  const page = await open(<p>The hub</p>, { as: ada, gates: [SelfUpdateGate] })
  await page.sees('Update failed.')
  await page.press('Skip Update')
  await page.sees('The hub')

  offerUpdate(studio.world, '1.12.0')
  await changeAppSetting({ enableHubAutoUpdate: false })
  await open(<p>The hub</p>, { as: ada, gates: [SelfUpdateGate] })
  await page.sees('The hub')
  await vi.waitFor(() =>
    expect(shell.recorded('notify')).toMatchObject([{ title: 'Kelvo Hub new update available' }]),
  )
})
