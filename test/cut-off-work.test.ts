/** Downloads and uploads when their member signs out or the hub quits. */
import { randomUUID } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { isRunning } from '../main/processes/process-facts.ts'
import { fetchBuildInfoManifest } from '../shared/api/build-info/operations.ts'
import { isLeft } from '../shared/core/result.ts'
import { SelfUpdaterChannels } from '../shared/frame/updater/channels.ts'
import { DownloadManagerChannels } from '../shared/installers/download-manager-channels.ts'
import { DownloadTelemetryChannels } from '../shared/installers/telemetry.ts'
import { CommonUploadManagerChannels } from '../shared/installers/upload-channels.ts'
import { SessionManagerChannels } from '../shared/session/channels.ts'
import { SessionHelper } from '../shared/session/session.ts'
import { startStudio } from '../studio/studio.ts'
import type { Studio } from '../studio/studio.ts'
import { startTestHub } from './harness/hub.ts'
import type { TestHub } from './harness/hub.ts'
import { makeFakeTool } from './tools/nimbrel-cli/place-nimbrel-cli.ts'
import type { FakeTool } from './tools/nimbrel-cli/place-nimbrel-cli.ts'

/**
 * Replaced before each test, so no test sees the requests or files of another.
 */
let folder: string
let studio: Studio
let tool: FakeTool
let hub: TestHub

beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'cut-off-'))
  studio = await startStudio()
  studio.world.member('Ada Brandt', 'admin')
  tool = await makeFakeTool(path.join(folder, 'libs'))
  // Only on Windows and macOS can plain builds be uploaded.
  hub = await startTestHub({
    platform: 'win32',
    studio: { buildVars: studio.hubVars },
    libsDir: tool.libsDir,
  })
  // The tests start with a signed-in member, whose session the first one then clears.
  await hub.page.ask(SessionManagerChannels.setSession, SessionHelper.intoDestructured(studio.signIn())!)
})
afterEach(async () => {
  // The hub stops before the studio that it talks to. The folder goes last, since the tool and the
  // downloads lie in it, and the retries help where a file is still locked for a moment.
  await hub.stop()
  await studio.stop()
  await rm(folder, { recursive: true, force: true, maxRetries: 5 })
})

/** Starts a download that is too slow to finish. */
async function startDownload(): Promise<string> {
  const build = studio.world.game('Comet').build({ files: { 'game.exe': 'the game', 'data.pak': 3_000_000 } })
  // At 100,000 bytes per second, 3,000,000 bytes take about 30 seconds, which leaves time to
  // interrupt the download. The limit is set before the installation starts.
  studio.faults.every('GET /storage/*', { bytesPerSecond: 100_000 })
  const { namespace } = studio.signIn()
  const { displayVersion, gameId, infoId } = build.content
  const target = { apiParam: studio.apiParam(), namespace, appId: gameId, version: displayVersion }
  const manifest = await fetchBuildInfoManifest(target)
  // A failed step throws with its details, so the test ends here and not at a later, less clear
  // check.
  if (isLeft(manifest)) throw new Error(JSON.stringify(manifest.left))
  const control = await hub.page.ask(DownloadManagerChannels.install, {
    appDirectory: path.join(folder, 'games', 'comet'),
    manifest: manifest.right,
    runtimeDependencies: { namespace, buildId: infoId },
  })
  if (isLeft(control)) throw new Error(JSON.stringify(control.left))
  const { controlId } = control.right
  // Creates the progress record under the download's control id. The quit test reads it again
  // after the restart.
  await hub.page.ask(DownloadTelemetryChannels.addOrUpdateTelemetry, {
    controlId,
    downloaded: 0,
    namespace,
    gameId,
    buildId: build.id,
    status: 'DOWNLOADING',
  })
  // Returns once a storage request has reached the studio, so the tests interrupt a transfer that
  // has really begun.
  await expect.poll(() => studio.requests.some((request) => request.path.startsWith('/storage/'))).toBe(true)
  return controlId
}

/**
 * A function, because `folder` has no value until `beforeEach` has run.
 */
const toolId = () => path.join(folder, 'pid')

async function startUpload(): Promise<string> {
  const { row, content } = studio.world.game('Comet').version('1.0').build({ empty: true })
  // The tool gets its order before the upload starts it. It hangs, so the upload stays open until
  // something stops it, and its process id can be read from the file.
  await tool.order({ command: 'upload-bearer', end: 'hangs', pidFile: toolId() })
  const started = await hub.page.ask(CommonUploadManagerChannels.upload, {
    type: 'buildinfo',
    param: {
      namespace: studio.signIn().namespace,
      gameId: content.gameId,
      gameVersionId: row.game_version_id,
      gameBuildId: row.id,
      gameArchivePath: folder,
      entryPointPath: 'game.exe',
    },
  })
  if (isLeft(started)) throw new Error(JSON.stringify(started.left))
  return started.right
}

const isInstalling = async (controlId: string) =>
  (await hub.page.ask(DownloadManagerChannels.makeDownloadStateTree, controlId)).own.installing

test('signing out stops all downloads and uploads', async () => {
  const controlId = await startDownload()
  // The upload is started here, but its end is not awaited yet: the tool hangs, so waiting before
  // the sign-out would block the test.
  const ended = hub.page.ask(CommonUploadManagerChannels.awaitOn, await startUpload())
  // Shows that the false below comes from the sign-out, and not from a download that never ran.
  expect(await isInstalling(controlId)).toBe(true)
  await hub.page.ask(SessionManagerChannels.clearSession, null)
  // A cancelled upload ends as a right value, not as an error.
  expect(await ended).toMatchObject({ right: { canceled: true } })
  // Polled, so the test does not depend on the download having stopped by the time the sign-out is
  // answered.
  await expect.poll(() => isInstalling(controlId)).toBe(false)
})

test('a quit pauses the downloads, and reports their progress', async () => {
  const controlId = await startDownload()
  await hub.restart()
  // This asks the hub after its restart, so the record must have outlasted the quit.
  const telemetry = await hub.page.ask(DownloadTelemetryChannels.getTelemetryByControlId, controlId)
  expect(telemetry?.status).toBe('PAUSED')
  const reports = studio.requests.filter((request) => request.path.endsWith('/usages'))
  expect(reports).toHaveLength(2)
})

test('a hub that restarts kills the running tools first, since the next hub starts its own', async () => {
  await startUpload()
  // The file may be missing or still empty at first. Both count as an empty text here, so the poll
  // goes on until there is an id to read.
  await expect.poll(() => readFile(toolId(), 'utf8').catch(() => '')).not.toBe('')
  const pid = Number(await readFile(toolId(), 'utf8'))
  // Without this check, a tool that had ended by itself would pass the test too.
  expect(isRunning(pid)).toBe(true)
  // The member is asked first, and lets the upload end.
  hub.shell.answers.messageBox.push(1)
  // Not awaited, because the hub may end before it answers. The empty catch keeps that from
  // failing the test as an unhandled rejection.
  hub.page.ask(SelfUpdaterChannels.relaunchApp, null).catch(() => {})
  await hub.shell.ended
  // Checked once, without polling: the tool must already be gone when the hub has ended.
  expect(isRunning(pid)).toBe(false)
})

test('the next start deletes the token file of an upload that a crash has interrupted', async () => {
  // No upload of this test has created the file, so the next start has to find it in the user data
  // folder by itself.
  const file = path.join(hub.hub.userDataDir, `${randomUUID()}.bearer`)
  await hub.restart({ prepare: () => writeFile(file, 'token') })
  expect(existsSync(file)).toBe(false)
})
