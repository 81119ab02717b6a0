import { expect, test, vi } from 'vitest'

import type { TenantUsage } from '../../../shared/api/tenant-manager/records.ts'
import { isLeft, rightOrNull } from '../../../shared/core/result.ts'
import {
  controlBindingProxy,
  controlReferenceProxy,
  downloadHelperLogProxy,
  downloadManagerProxy,
  downloadTelemetryProxy,
} from '../../foundation/proxies/proxies.ts'
import { NIMBREL_ROLES } from '../../foundation/roles/roles.ts'
import { makePath } from '../engine/install-folder.ts'
import { askBuildState, folderOf } from '../engine/installers.ts'
import type { BuildBinding } from '../installed/mirrors.ts'
import { startEngineTest } from '../testing/engine-test.ts'
import { limitDownloadSpeed } from './limit-speed.ts'

async function installBuild({ smart = false } = {}) {
  const machine = await startEngineTest()
  const { studio, startPage, orderOf, has } = machine
  const comet = studio.world.game('Comet')
  const build = comet.build({ platform: 'linux', name: 'Nightly', playable: true, smart })
  const actions = await startPage()
  const begun = await actions.addInstallJob(orderOf(build, comet.channel('Main').track('Desktop', build).row))
  const { controlId } = rightOrNull(begun)!
  await has(build)
  const binding = (await controlBindingProxy.getByControlId(controlId)) as BuildBinding
  return { ...machine, build, actions, controlId, binding }
}

test.each([{ smart: false }, { smart: true }])(
  "a game gets its arguments and its player's identity, smart: $smart",
  async ({ smart }) => {
    const { actions, binding, gamesFolder, byHand, studio } = await installBuild({ smart })
    // A plain build starts without the backend, since its manifest is stored on this machine.
    if (!smart) studio.faults.every('*', { status: 403 })
    const started = await actions.doExecute({
      binding,
      launchArgument: `--report=${gamesFolder}/report.txt --map "Big Map" -x`,
      envVars: {
        LEVEL: 'harbor',
        KELVO_DISPLAY_NAME: 'somebody else',
        KELVO_USER_ROLE: 'somebody else',
        PATH: '/bin',
      },
    })
    expect(started).toMatchObject({ right: { pid: expect.any(Number) } })
    const report = await vi.waitFor(async () => {
      const text = await byHand.read('report.txt')
      expect(text).toContain('KELVO_USER_ROLE')
      return text.split('\n')
    })
    const [ada] = studio.world.members
    expect(report).toEqual(
      expect.arrayContaining([
        'argument: --map',
        'argument: Big Map',
        'argument: -x',
        'environment: LEVEL=harbor',
        'environment: PATH=/bin',
        `environment: KELVO_DISPLAY_NAME=${ada!.userId}`,
        `environment: KELVO_EMAIL_ADDRESS=${ada!.emailAddress}`,
        `environment: KELVO_USER_ROLE=${NIMBREL_ROLES.ADMIN}`,
      ]),
    )
  },
)

test.each([{ smart: false }, { smart: true }])(
  'a build is renamed, verified and repaired in place, smart: $smart',
  async ({ smart }) => {
    const { actions, binding, build, controlId, gamesFolder, byHand, has } = await installBuild({ smart })
    for (const renamedFolderText of [' ', '..', '../elsewhere', 'a\\b']) {
      expect(isLeft(await actions.doRenameFolder({ binding, renamedFolderText }))).toBe(true)
    }
    // The maker's tool may still be shutting down.
    await vi.waitFor(async () =>
      expect(isLeft(await actions.doRenameFolder({ binding, renamedFolderText: ' Isle. ' }))).toBe(false),
    )
    expect(await folderOf(controlId)).toBe(makePath(gamesFolder, 'Isle'))

    const program = `Isle/${build.content.entryPoint}`
    const whole = await byHand.read(program)
    await byHand.write(program, 'damaged')
    await actions.doVerify({ binding })
    // The maker's tool repairs damaged files during the verification.
    if (!smart) {
      await vi.waitFor(async () => expect(await askBuildState(controlId)).toBe('broken'))
      expect(isLeft(await actions.doRepair({ binding }))).toBe(false)
    }
    await vi.waitFor(async () => expect(await byHand.read(program)).toBe(whole))
    await has(build)
  },
)

test('changing the speed limit resumes running downloads, but not one that the member has paused', async () => {
  const { studio, startPage, orderOf } = await startEngineTest()
  const stopSlowness = studio.faults.every('GET /storage/*', { bytesPerSecond: 1 })
  const comet = studio.world.game('Comet')
  const actions = await startPage()
  async function begin(name: string): Promise<string> {
    const build = comet.build({ platform: 'linux', name })
    const begun = await actions.addInstallJob(orderOf(build, comet.channel(name).track(name, build).row))
    const { controlId } = rightOrNull(begun)!
    await becomes(controlId, 'downloading')
    return controlId
  }
  const becomes = (controlId: string, state: string) =>
    vi.waitFor(async () => expect(await askBuildState(controlId)).toBe(state))

  const paused = await begin('Paused')
  await actions.doPause({ binding: (await controlBindingProxy.getByControlId(paused)) as BuildBinding })
  await becomes(paused, 'paused')
  const running = await begin('Running')
  await Promise.all([limitDownloadSpeed(5000), limitDownloadSpeed(2000)])
  expect(await askBuildState(running)).toBe('downloading')
  stopSlowness()
  await becomes(running, 'ready')
  expect(await askBuildState(paused)).toBe('paused')
})

test('each downloaded byte is reported to the studio once, also after a pause', async () => {
  const { studio, startPage, orderOf, has } = await startEngineTest()
  const build = studio.world.game('Comet').build({ platform: 'linux', files: 4, fileBytes: 900_000 })
  const actions = await startPage()
  const stopSlowness = studio.faults.every('GET /storage/*', { bytesPerSecond: 300_000 })
  const { controlId } = rightOrNull(await actions.addInstallJob(orderOf(build, null)))!
  const readWritten = async () =>
    (await downloadManagerProxy.getWrittenLocalData(controlId))?.data.written ?? 0
  const hear = (count: number) =>
    vi.waitFor(() => {
      const told = studio.requests.filter(({ path }) => path.endsWith('/usages'))
      expect(told).toHaveLength(count)
      return told.map(({ body }) => body as TenantUsage)
    })

  await vi.waitFor(async () => expect(await readWritten()).toBeGreaterThan(0))
  const binding = (await controlBindingProxy.getByControlId(controlId)) as BuildBinding
  await actions.doPause({ binding })
  await hear(2)
  stopSlowness()
  await actions.doResume({ binding })
  await has(build)
  const told = await hear(4)
  expect(told.map((usage) => [usage.metric_name, usage.is_success])).toEqual([
    ['download_time', false],
    ['download_size', false],
    ['download_time', true],
    ['download_size', true],
  ])
  const [first, rest] = [Number(told[1]!.value), Number(told[3]!.value)]
  expect(Math.min(first, rest)).toBeGreaterThan(0)
  expect(first + rest).toBe(await readWritten())
})

test('a paused smart download can be resumed, even if no card has followed it', async () => {
  const { studio, machine, startPage, orderOf, has } = await startEngineTest()
  const build = studio.world.game('Comet').build({ platform: 'linux', files: 3, smart: true })
  const actions = await startPage()
  const isStalled = await machine.stallDownload()
  const { controlId } = rightOrNull(await actions.addInstallJob(orderOf(build, null)))!
  await vi.waitFor(isStalled)
  const binding = (await controlBindingProxy.getByControlId(controlId)) as BuildBinding
  await actions.doPause({ binding })
  expect(await askBuildState(controlId)).toBe('paused')
  // The log shows support who has stopped the download.
  expect(await downloadHelperLogProxy.getHelperLogByControlId(controlId)).toMatchObject({ status: 'PAUSE' })
  await actions.doResume({ binding })
  await has(build)
  // Another card of the same build may still have offered "Resume".
  await actions.doResume({ binding })
  expect(await askBuildState(controlId)).toBe('ready')
})

test('a game that cannot be started is reported to support', async () => {
  const { actions, binding, build, byHand, diagnostics, controlId } = await installBuild()
  await byHand.remove(`Nightly-${build.id.slice(0, 5)}/${build.content.entryPoint}`)
  expect(isLeft(await actions.doExecute({ binding }))).toBe(true)
  expect(diagnostics).toMatchObject([{ outputName: 'playError', controlId }])
})

test('the log tells support what has happened to a build', async () => {
  const { actions, binding, controlId, has } = await installBuild()
  const readStatuses = async () => {
    const log = await downloadHelperLogProxy.getHelperLogByControlId(controlId)
    const telemetry = await downloadTelemetryProxy.getTelemetryByControlId(controlId)
    expect(log).toMatchObject({ trackName: 'Desktop', buildId: binding.criteria.buildId })
    return [log!.status, telemetry!.status]
  }
  await vi.waitFor(async () => expect(await readStatuses()).toEqual(['FINISH', 'FINISH']))
  const [controlReference] = await controlReferenceProxy.getAll()
  await actions.addUninstallJob({ controlReference: controlReference! })
  await has()
  await vi.waitFor(async () => expect(await readStatuses()).toEqual(['REMOVED', 'FINISH']))
})
