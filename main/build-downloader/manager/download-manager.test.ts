import { rm, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { expect, onTestFinished, test } from 'vitest'

import { fetchBuildInfoManifest } from '../../../shared/api/build-info/operations.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { ControlBindingChannels } from '../../../shared/installers/control-binding.ts'
import { DownloadManagerChannels } from '../../../shared/installers/download-manager-channels.ts'
import { SessionManagerChannels } from '../../../shared/session/channels.ts'
import { SessionHelper } from '../../../shared/session/session.ts'
import { startStudio } from '../../../studio/studio.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import { runningWork } from '../../frame/window/window.ts'
import { DownloadManagerPathsHelper, resolveControlBackupPath, resolveControlPath } from '../stores/paths.ts'

test('a lost list of plain builds takes no smart build from its card', async () => {
  const running = await startTestHub()
  onTestFinished(running.stop)
  const { page } = running
  for (const type of ['smartbuild', 'buildinfo']) {
    await page.ask(ControlBindingChannels.add, { controlId: type, criteria: { base: { type } } })
  }
  const paths = DownloadManagerPathsHelper.make(running.hub.use(dataDirPaths))
  await running.restart({
    async prepare() {
      // What a crash of the whole machine can leave.
      await writeFile(resolveControlPath(paths), '')
      await rm(resolveControlBackupPath(paths), { force: true })
    },
  })
  const bindings = await running.page.ask(ControlBindingChannels.getAll, null)
  expect(bindings.map(({ controlId }) => controlId)).toEqual(['smartbuild'])
})

test('an install is asked about before the hub quits, and pauses when its member signs out', async () => {
  const studio = await startStudio()
  onTestFinished(studio.stop)
  const { content } = studio.world.game('Comet').build({ platform: 'linux', files: { 'big.pak': 3_000_000 } })
  const session = studio.signIn()
  const { namespace } = session
  const request = { namespace, appId: content.gameId, version: content.displayVersion }
  const manifest = await fetchBuildInfoManifest({ apiParam: studio.apiParam(), ...request })
  if (isLeft(manifest)) throw new Error('There is no manifest')
  studio.faults.every('GET /storage/*', { cutAfterBytes: 1000 })

  const { hub, page, folder, stop } = await startTestHub({ buildVars: studio.hubVars })
  onTestFinished(stop)
  await page.ask(SessionManagerChannels.setSession, SessionHelper.intoDestructured(session)!)
  const status = page.watch(DownloadManagerChannels.installationStatus, 'comet')
  await page.ask(DownloadManagerChannels.install, {
    controlId: 'comet',
    appDirectory: path.join(folder, 'comet'),
    manifest: manifest.right,
    runtimeDependencies: { namespace, buildId: content.infoId },
  })
  await status.until(({ summary }) => (summary?.data.written ?? 0) > 0)
  const isAskedBeforeQuitting = () => hub.use(runningWork).isAnyRunning()
  expect(isAskedBeforeQuitting()).toBe(true)
  await page.ask(SessionManagerChannels.clearSession, null)
  await expect.poll(isAskedBeforeQuitting).toBe(false)
})
