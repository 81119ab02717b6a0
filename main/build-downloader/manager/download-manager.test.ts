import { mkdir, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { expect, onTestFinished, test } from 'vitest'

import { fetchBuildInfoManifest } from '../../../shared/api/build-info/operations.ts'
import { isLeft, isRight } from '../../../shared/core/result.ts'
import { ControlBindingChannels } from '../../../shared/installers/control-binding.ts'
import { DownloadManagerChannels } from '../../../shared/installers/download-manager-channels.ts'
import { deducePossibleActions } from '../../../shared/installers/download-rules.ts'
import { DownloadTelemetryChannels } from '../../../shared/installers/telemetry.ts'
import { SessionManagerChannels } from '../../../shared/session/channels.ts'
import { SessionHelper } from '../../../shared/session/session.ts'
import { startStudio } from '../../../studio/studio.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import { runningWork } from '../../frame/window/window.ts'
import { downloadManager } from './download-manager.ts'
import { DownloadManagerPathsHelper, resolveControlBackupPath, resolveControlPath } from '../stores/paths.ts'

test('smart builds keep their bindings when the list of plain builds is lost', async () => {
  const running = await startTestHub()
  onTestFinished(running.stop)
  const { page } = running
  for (const type of ['smartbuild', 'buildinfo']) {
    await page.ask(ControlBindingChannels.add, { controlId: type, criteria: { base: { type } } })
  }
  const paths = DownloadManagerPathsHelper.make(running.hub.use(dataDirPaths))
  await running.restart({
    async prepare() {
      // A crash of the whole machine can leave an empty file.
      await writeFile(resolveControlPath(paths), '')
      await rm(resolveControlBackupPath(paths), { force: true })
    },
  })
  const bindings = await running.page.ask(ControlBindingChannels.getAll, null)
  expect(bindings.map(({ controlId }) => controlId)).toEqual(['smartbuild'])
})

test('the speed limit is saved where all versions of the hub look for it', async () => {
  const running = await startTestHub()
  onTestFinished(running.stop)
  const file = path.join(running.hub.use(dataDirPaths).getAppDataDir(), 'config', 'speedLimit')
  await running.page.ask(DownloadManagerChannels.setSpeedLimit, 5000)
  await expect
    .poll(() => readFile(file, 'utf8').catch(() => null))
    .toBe('{"speedLimit":5000,"throttleGroup":null}')
})

test('a build that has lost all its records stays known until the backend can list its files', async () => {
  const studio = await startStudio()
  const running = await startTestHub({ studio: { buildVars: studio.hubVars } })
  onTestFinished(async () => {
    await running.stop()
    await studio.stop()
  })
  const { page } = running
  const { row, content } = studio.world.game('Comet').build({ platform: 'linux', files: { 'game.exe': 'x' } })
  const [controlId, appDirectory] = ['comet', path.join(running.folder, 'games', 'Comet')]
  await mkdir(appDirectory, { recursive: true })
  for (const file of ['game.exe', 'my.save']) await writeFile(path.join(appDirectory, file), 'x')
  await running.hub.use(downloadManager).saveControl({ controlId, appDirectory })
  const criteria = {
    gameId: content.gameId,
    gameVersionId: row.game_version_id,
    target: 'linux::x64',
    buildId: row.id,
    installationDate: 1,
    base: { type: 'buildinfo' },
  }
  await page.ask(ControlBindingChannels.add, { controlId, criteria })
  const uninstall = () => page.ask(DownloadManagerChannels.uninstall, { controlId })
  const known = () => page.ask(DownloadManagerChannels.getControl, controlId)

  expect(isLeft(await uninstall())).toBe(true)
  expect(await known()).not.toBeNull()
  expect(await readdir(appDirectory)).toEqual(['game.exe', 'my.save'])

  await page.ask(SessionManagerChannels.setSession, SessionHelper.intoDestructured(studio.signIn())!)
  expect(isRight(await uninstall())).toBe(true)
  await expect.poll(known).toBeNull()
  expect(await readdir(appDirectory)).toEqual(['my.save'])
})

test('the hub asks before it quits during an install, pauses it when its member signs out, and reports its progress when it quits', async () => {
  const studio = await startStudio()
  const running = await startTestHub({ studio: { buildVars: studio.hubVars } })
  onTestFinished(async () => {
    await running.stop()
    await studio.stop()
  })
  const { content } = studio.world
    .game('Comet')
    .build({ platform: 'linux', files: { 'data/big.pak': 30_000_000 } })
  const { namespace } = studio.signIn()
  const appId = content.gameId
  const request = { apiParam: studio.apiParam(), namespace, appId, version: content.displayVersion }
  const fetched = await fetchBuildInfoManifest(request)
  if (isLeft(fetched)) throw new Error('There is no manifest')
  studio.faults.every('GET /storage/*', { bytesPerSecond: 1_000_000 })

  const signIn = () =>
    running.page.ask(SessionManagerChannels.setSession, SessionHelper.intoDestructured(studio.signIn())!)
  const actions = async () =>
    deducePossibleActions(await running.page.ask(DownloadManagerChannels.makeDownloadStateTree, 'comet'))
  const isAskedBeforeQuitting = () => running.hub.use(runningWork).isAnyRunning()
  const runtimeDependencies = { namespace, buildId: content.infoId }

  await signIn()
  const appDirectory = path.join(running.folder, 'games', 'Comet')
  const install = { controlId: 'comet', appDirectory, manifest: fetched.right, runtimeDependencies }
  expect(isRight(await running.page.ask(DownloadManagerChannels.install, install))).toBe(true)
  expect(isAskedBeforeQuitting()).toBe(true)
  await running.page.ask(SessionManagerChannels.clearSession, undefined)
  await expect.poll(actions).toEqual(['resumeInstall', 'uninstall'])
  expect(isAskedBeforeQuitting()).toBe(false)

  await signIn()
  const status = running.page.watch(DownloadManagerChannels.installationStatus, 'comet')
  const resumption = { controlId: 'comet', runtimeDependencies }
  expect(isRight(await running.page.ask(DownloadManagerChannels.resumeInstallation, resumption))).toBe(true)
  await status.until(({ speed, summary }) => (speed ?? 0) > 0 && (summary?.data.written ?? 0) > 0)
  const note = { namespace, gameId: content.gameId, buildId: 'b', downloaded: 0 }
  for (const [controlId, noted] of [
    ['comet', 'DOWNLOADING'],
    ['done', 'FINISH'],
  ] as const) {
    const report = { ...note, controlId, status: noted }
    await running.page.ask(DownloadTelemetryChannels.addOrUpdateTelemetry, report)
  }
  await running.restart()
  // The install is paused by now, so quitting again must report nothing.
  await running.restart()
  const reports = studio.requests.filter(({ path: place }) => place.endsWith('/usages'))
  expect(reports.map(({ body }) => body)).toMatchObject([
    { metric_name: 'download_time', is_success: false },
    { metric_name: 'download_size', value: expect.stringMatching(/^[1-9]\d+$/) },
  ])
  const telemetry = await running.page.ask(DownloadTelemetryChannels.getTelemetryByControlId, 'comet')
  expect(telemetry?.status).toBe('PAUSED')
  await expect.poll(actions).toEqual(['resumeInstall', 'uninstall'])
})
