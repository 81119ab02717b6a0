import { readdir, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { expect, test } from 'vitest'

import { fetchBuildInfoManifest } from '../../shared/api/build-info/operations.ts'
import type { BridgeOperations } from '../../shared/bridge/client.ts'
import type { SubprocessLog } from '../../shared/frame/game-process.ts'
import type { DownloadManagerChannels } from '../../shared/installers/download-manager-channels.ts'
import { deducePossibleActions } from '../../shared/installers/download-rules.ts'
import type { DownloadStateTree } from '../../shared/installers/download-state.ts'
import type { InstallationStatus } from '../../shared/installers/install-status.ts'
import type { VerificationStatusUpdate } from '../../shared/installers/verification.ts'
import { changed } from '../../studio/content/content.ts'
import type { SampleBuild } from '../../studio/studio.ts'
import { accepted, startForEachTest } from './hub-with-proxies.ts'

type Downloads = BridgeOperations<typeof DownloadManagerChannels> & {
  makeDownloadStateTree(controlId: string): Promise<DownloadStateTree>
}

const current = startForEachTest()

/** What the page hands over with every request that changes a build. */
async function contentOf({ content }: SampleBuild) {
  const { studio } = current()
  const { gameId: appId, displayVersion: version, infoId: buildId } = content
  const { namespace } = studio.signIn()
  const fetched = await fetchBuildInfoManifest({ apiParam: studio.apiParam(), namespace, appId, version })
  return { manifest: accepted(fetched), runtimeDependencies: { namespace, buildId } }
}

test('a plain build lives its whole life, over a reload of the page in the middle of its install', async () => {
  const { studio, hub, proxies } = current()
  const comet = studio.world.game('Comet')
  const galaxy = 'data/galaxy.pak'
  const first = comet.build({ platform: 'linux', playable: true, files: { [galaxy]: 40_000_000 } })
  const second = comet.build({
    platform: 'linux',
    playable: true,
    files: { [galaxy]: changed(first.files[galaxy]!, { at: 70_000, bytes: 9 }) },
  })
  const downloads = proxies.operations<Downloads>('downloadManagerProxy.bridge')
  const controlId = await downloads.generateControlId(null)
  const appDirectory = path.join(hub.folder, 'games/Comet')
  const possibleActions = async () => deducePossibleActions(await downloads.makeDownloadStateTree(controlId))
  const watchStatus = () =>
    proxies.watch<InstallationStatus>('downloadManagerProxy.installationStatusPubSub', controlId)
  const hearFinish = () => proxies.hear<string>('downloadManagerProxy.installationFinishPubSub')

  const endSlowness = studio.faults.every('GET /storage/*', { bytesPerSecond: 4_000_000 })
  const installing = await watchStatus()
  const earlyFinish = await hearFinish()
  accepted(await downloads.install({ controlId, appDirectory, ...(await contentOf(first)) }))
  const writtenAbove = (bytes: number) =>
    installing.until(({ summary }) => (summary?.data.written ?? 0) > bytes)
  const { summary: begun } = await writtenAbove(0)
  await writtenAbove(begun!.data.written)
  expect(await possibleActions()).toEqual(['pauseInstall'])
  accepted(await downloads.pauseInstallation({ controlId }))
  expect(earlyFinish.all).toEqual([])

  await proxies.reload()
  await expect.poll(possibleActions).toEqual(['resumeInstall', 'uninstall'])
  endSlowness()
  const resumed = await watchStatus()
  const paused = await resumed.until()
  expect(paused.summary?.data.written).toBeGreaterThanOrEqual(begun!.data.written)
  const finish = await hearFinish()
  const { runtimeDependencies } = await contentOf(first)
  accepted(await downloads.resumeInstallation({ controlId, runtimeDependencies }))
  await finish.until((id) => id === controlId)
  await expect.poll(possibleActions).toEqual(['play', 'update', 'verify', 'uninstall'])

  accepted(
    await downloads.update({ controlId, installMode: { t: 'LOCALDIFFCACHE' }, ...(await contentOf(second)) }),
  )
  await expect
    .poll(() => downloads.getWrittenLocalData(controlId), { timeout: 10_000 })
    .toMatchObject({ status: 'installed', buildId: second.content.infoId })

  const file = path.join(appDirectory, galaxy)
  const whole = await readFile(file)
  await writeFile(file, whole.subarray(0, 100))
  const { manifest } = await contentOf(second)
  const verified = await proxies.watch<VerificationStatusUpdate>(
    'downloadManagerProxy.verificationPubSub',
    controlId,
  )
  accepted(await downloads.verify({ controlId, manifest }))
  await verified.until(({ checked, total }) => checked >= total)
  await expect.poll(possibleActions).toEqual(['repair', 'verify', 'uninstall'])

  accepted(await downloads.repair({ controlId, ...(await contentOf(second)) }))
  await expect.poll(possibleActions, { timeout: 10_000 }).toContain('play')
  expect((await readFile(file)).equals(whole)).toBe(true)

  const log = await proxies.watch<SubprocessLog>('downloadManagerProxy.subprocessLogPubSub', controlId)
  const played = await proxies.hear<{ id: string }>('downloadManagerProxy.executeFinishPubSub')
  const { entryPoint } = second.content
  const envVars = { PATH: process.env['PATH']! }
  const report = path.join(hub.folder, 'report.txt')
  const launchArguments = ['-windowed', `--report=${report}`]
  accepted(await downloads.execute({ controlId, entryPoint, envVars, launchArguments }))
  expect(await log.until((line) => line.type === 'exit')).toMatchObject({ code: 0 })
  await played.until(({ id }) => id === controlId)
  expect(await readFile(report, 'utf8')).toContain('argument: -windowed')

  const removed = await proxies.hear<string>('downloadManagerProxy.uninstallationFinishPubSub')
  accepted(await downloads.uninstall({ controlId }))
  await removed.until((id) => id === controlId)
  await expect.poll(() => downloads.getControl(controlId)).toBeNull()
  expect(await readdir(appDirectory).catch(() => [])).toEqual([])
})
