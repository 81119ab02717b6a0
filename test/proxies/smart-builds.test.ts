import { existsSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { expect, test } from 'vitest'

import type { BridgeOperations } from '../../shared/bridge/client.ts'
import type { SmartBuildChannels, SmartBuildProgress } from '../../shared/installers/smart-build-channels.ts'
import type { SmartBuildControlBindingChannels } from '../../shared/installers/smart-build-stores.ts'
import { readAll } from '../../studio/content/content.ts'
import type { SampleBuild } from '../../studio/studio.ts'
import { accepted, startForEachTest } from './hub-with-proxies.ts'

const current = startForEachTest()

test('a smart build lives its whole life, over a reload of the page in the middle of its download', async () => {
  const { studio, hub, proxies, tool } = current()
  const comet = studio.world.game('Comet')
  const makeBuild = () => comet.build({ platform: 'linux', smart: true, files: 5, fileBytes: 50_000 })
  const [first, second] = [makeBuild(), makeBuild()]
  const installer = proxies.operations<BridgeOperations<typeof SmartBuildChannels>>(
    'smartBuildManagerProxy.bridge',
  )
  const bindings =
    proxies.operations<BridgeOperations<typeof SmartBuildControlBindingChannels>>('smartBuildBindings.bridge')
  const controlId = await installer.generateControlId(null)
  const installDir = path.join(hub.folder, 'games/Comet')
  const jobOf = ({ row, content }: SampleBuild) => ({
    controlId,
    gameId: content.gameId,
    gameVersionId: row.game_version_id,
    buildId: row.id,
    buildName: row.build_name,
    target: 'linux::x64' as const,
    track: null,
  })
  const watch = (subscriber: string) =>
    proxies.watch<SmartBuildProgress>(`smartBuildManagerProxy.${subscriber}`, controlId)
  const hearFinish = () => proxies.hear<string>('smartBuildManagerProxy.installationFinishPubSub')
  const idle = () => expect.poll(() => installer.isProcessRunning(null), { timeout: 10_000 }).toBe(false)
  const whole = async (build: SampleBuild) => {
    for (const [file, content] of Object.entries(build.files)) {
      expect((await readFile(path.join(installDir, file))).equals(readAll(content))).toBe(true)
    }
  }

  // Of records that come together the page gets one.
  studio.faults.every('GET /build/*', { delayMs: 50 })
  await tool.order({ command: 'download', afterFiles: 3, end: 'waits' })
  const downloading = await watch('downloadingStatusPubSub')
  await installer.addDownloadJob({ ...jobOf(first), installDir })
  const begun = await downloading.until()
  const reached = await downloading.until((told) => told.current > begun.current)
  const progress = {
    current_byte: reached.current_byte!,
    total_byte: reached.total_byte!,
    current_files: reached.current,
    total_files: reached.total,
  }
  const binding = (await bindings.getById(controlId))!
  accepted(await installer.cancelProgress({ controlId, controlBinding: binding, progress }))

  await proxies.reload()
  expect(await bindings.getById(controlId)).toMatchObject({ paused: true, downloaded: false, progress })
  const staging = await watch('stagingStatusPubSub')
  const finish = await hearFinish()
  const resumed = { ...jobOf(first), exactPathStaging: installDir, progress }
  accepted(await installer.addUpdateDownloadJob(resumed))
  await finish.until((id) => id === controlId)
  expect(staging.all.length).toBeGreaterThan(1)
  await idle()
  await whole(first)

  const updated = { ...jobOf(second), exactPathStaging: installDir, switchBuild: true }
  accepted(await installer.addUpdateDownloadJob(updated))
  await expect
    .poll(() => bindings.getById(controlId), { timeout: 10_000 })
    .toMatchObject({ staged: true, buildId: second.id })
  await idle()
  await whole(second)

  // A verification puts right what it finds; a repair can also be asked for.
  const damaged = path.join(installDir, Object.keys(second.files).at(-1)!)
  for (const [addJob, subscriber] of [
    [installer.addVerifyJob, 'verifyStatusPubSub'],
    [installer.addRepairJob, 'repairStatusPubSub'],
  ] as const) {
    await writeFile(damaged, 'damaged')
    const checking = await watch(subscriber)
    await addJob(controlId)
    await checking.until()
    await idle()
    await whole(second)
  }

  const played = await proxies.hear<{ id: string }>('smartBuildManagerProxy.executeFinishPubSub')
  const report = path.join(hub.folder, 'report.txt')
  const { entryPoint } = second.content
  const envVars = { PATH: process.env['PATH']! }
  const launchArguments = ['-windowed', `--report=${report}`]
  accepted(await installer.execute({ controlId, entryPoint, envVars, launchArguments }))
  await played.until(({ id }) => id === controlId)
  expect(await readFile(report, 'utf8')).toContain('argument: -windowed')

  const removed = await proxies.hear<string>('smartBuildManagerProxy.uninstallationFinishPubSub')
  accepted(await installer.uninstall({ controlId, stageDir: installDir }))
  await removed.until((id) => id === controlId)
  expect(await bindings.getById(controlId)).toBeNull()
  expect(existsSync(installDir)).toBe(false)
})
