/**
 * A smart-build manager for tests, with a sample studio, a replacement for the maker's tool, and a page that uses it.
 */
import { mkdir, mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { expect } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import { DEFAULT_APP_SETTING } from '../../../shared/frame/settings.ts'
import type { AppSetting } from '../../../shared/frame/settings.ts'
import { LoadError } from '../../../shared/frame/named-states.ts'
import { SmartBuildChannels } from '../../../shared/installers/smart-build-channels.ts'
import type { AddDownloadJob } from '../../../shared/installers/smart-build-channels.ts'
import { readAll } from '../../../studio/content/content.ts'
import { startStudio } from '../../../studio/studio.ts'
import type { SampleBuild, Studio } from '../../../studio/studio.ts'
import { manualClock } from '../../../test/clock.ts'
import type { ManualClock } from '../../../test/clock.ts'
import { makePageClient } from '../../../test/harness/page-client.ts'
import type { PageClient } from '../../../test/harness/page-client.ts'
import { testPlatform } from '../../../test/test-platform.ts'
import { makeFakeTool } from '../../../test/tools/nimbrel-cli/place-nimbrel-cli.ts'
import type { FakeTool } from '../../../test/tools/nimbrel-cli/place-nimbrel-cli.ts'
import { makeFindFolder, makeUsedFolders } from '../../build-downloader/folders/folders.ts'
import type { UsedFolders } from '../../build-downloader/folders/folders.ts'
import { makeMainBridge } from '../../bridge/bridge.ts'
import { makeSpawner } from '../../processes/spawner.ts'
import { memoryShell } from '../../shell/memory/memory-shell.ts'
import { makeSmartBuildManager } from '../manager/manager.ts'
import type { SmartBuildManager } from '../manager/manager.ts'
import { makeSmartBuildManagerMainIpc } from '../smart-build.ts'
import { SmartBuildControlBindingMapHelper } from '../stores/control-bindings.ts'
import type { StoredControlBindings } from '../stores/control-bindings.ts'
import { LocalCacheDirPathsHelper } from '../stores/local-cache-directory.ts'
import { SmartBuildOperationDiagnosticMapHelper } from '../stores/operation-diagnostics.ts'
import type { SmartBuildOperationDiagnosticMap } from '../stores/operation-diagnostics.ts'
import { makeToolBindings } from '../tool/tool.ts'

/** For results that depend on another program or on files, which may take long on a busy machine. */
export const eventually = <T>(probe: () => T): ReturnType<typeof expect.poll> =>
  expect.poll(probe, { interval: 10 })

export interface SmartBuildFixture {
  readonly folder: string
  readonly studio: Studio
  readonly tool: FakeTool
  readonly clock: ManualClock
  readonly page: PageClient
  readonly manager: SmartBuildManager
  readonly bindings: StoredControlBindings
  readonly usedFolders: UsedFolders
  readonly operations: SmartBuildOperationDiagnosticMap
  /** What other parts of the hub return. Tests can change it. */
  readonly world: {
    settings: AppSetting | null
    isSignedIn: boolean
    /** Replaces the session's token, if not null. The backend does not accept it. */
    badToken: string | null
    /** Called whenever the session is renewed. */
    onRenewal(): void
    freeBytes: number
    notices: string[]
    forgotten: string[]
    held: string[]
  }
  makeBuild(options?: { files?: number }): SampleBuild
  jobOf(build: SampleBuild, controlId: string): AddDownloadJob & { installDir: string }
  /** Installs a build and waits until it can be played. */
  install(build: SampleBuild, controlId: string): Promise<string>
  /** Resolves once no job is running or waiting. */
  idle(): Promise<void>
  /** The files that are missing or wrong. Empty if every byte is right. */
  differences(build: SampleBuild, installDir: string): Promise<string[]>
  /** Starts a new manager with the same files. */
  restart(): Promise<void>
  close(): Promise<void>
}

export async function makeSmartBuildFixture({
  platform = testPlatform,
}: { platform?: NodePlatform } = {}): Promise<SmartBuildFixture> {
  const folder = await mkdtemp(path.join(tmpdir(), 'smart-builds-'))
  const studio = await startStudio()
  studio.world.member('Ada Brandt', 'admin')
  const tool = await makeFakeTool(path.join(folder, 'libs'))
  const clock = manualClock()
  const bindings = { ...SmartBuildControlBindingMapHelper.make(), settled: async () => {} }
  const operations = SmartBuildOperationDiagnosticMapHelper.make()
  const world: SmartBuildFixture['world'] = {
    settings: DEFAULT_APP_SETTING,
    isSignedIn: true,
    badToken: null,
    onRenewal() {},
    freeBytes: 1e12,
    notices: [],
    forgotten: [],
    held: [],
  }
  const usedFolders = makeUsedFolders(platform)
  // The hub creates these folders at its start.
  for (const name of ['games', 'storage']) await mkdir(path.join(folder, name))
  const findFolder = await makeFindFolder({ file: path.join(folder, 'drives.json'), clock })
  const stopSteps = new Set<() => unknown>()

  async function start() {
    const manager = await makeSmartBuildManager({
      clock,
      platform,
      isVerbose: false,
      smartBuildControlBindingMap: bindings,
      controlBindingMap: { remove: (controlId) => world.forgotten.push(controlId) },
      smartBuildOperationDiagnosticMap: operations,
      libsBindingsStore: makeToolBindings({
        getLibsDirPath: () => tool.libsDir,
        platform,
        arch: 'x64',
      }),
      apiParamUnauthorized: studio.apiParam(),
      async asyncSessionGet() {
        const session = studio.signIn()
        const access_token = world.badToken ?? session.access_token
        return world.isSignedIn ? { ...session, access_token } : null
      },
      // Renewing a session takes more than a turn of the event loop.
      onUnauthorized: () => new Promise<void>((resolve) => setImmediate(resolve)).then(world.onRenewal),
      localCacheDir: LocalCacheDirPathsHelper.make(
        { getUserDataStorageDir: () => path.join(folder, 'storage') },
        { getDownloadManagerDataDir: () => path.join(folder, 'data') },
      ),
      desktopNotification: { showDesktopNotification: ({ title }) => void world.notices.push(title) },
      stateManager: {
        loadPersistentNamedState: async () =>
          world.settings ? right(JSON.stringify(world.settings)) : left(LoadError.make(null)),
      },
      downloadInstallationDirectories: {
        getDiskUsage: async (diskPath) => ({ diskPath, free: world.freeBytes, size: 2e12 }),
      },
      usedFolders,
      findFolder,
      heldBuilds: { note: async ({ controlId }) => void world.held.push(controlId) },
      machine: { platform, env: {}, homeDir: path.join(folder, 'home') },
      spawner: makeSpawner({
        platform,
        onStop(step) {
          stopSteps.add(step)
          return () => stopSteps.delete(step)
        },
      }),
    })
    const shell = memoryShell({ userData: path.join(folder, 'user') })
    const bridge = makeMainBridge(shell.channel)
    bridge.declare(SmartBuildChannels)
    makeSmartBuildManagerMainIpc(bridge, manager, clock)
    await shell.createWindow({ show: true, background: 'black' }).load()
    return { manager, page: makePageClient(shell.connectPage()) }
  }

  let running = await start()
  const game = studio.world.game('Comet').version('1.0')

  const fixture: SmartBuildFixture = {
    folder,
    studio,
    tool,
    clock,
    bindings,
    operations,
    usedFolders,
    world,
    get page() {
      return running.page
    },
    get manager() {
      return running.manager
    },
    makeBuild: ({ files = 3 } = {}) => game.build({ files, fileBytes: 5000, platform: 'linux', smart: true }),
    jobOf: ({ id, row, content }, controlId) => ({
      controlId,
      installDir: path.join(folder, 'games', controlId),
      gameId: content.gameId,
      gameVersionId: row.game_version_id,
      buildId: id,
      buildName: row.build_name,
      target: 'linux::x64',
      track: null,
    }),
    async install(build, controlId) {
      const job = fixture.jobOf(build, controlId)
      const finished = running.page.hear(SmartBuildChannels.installationFinish)
      await running.page.ask(SmartBuildChannels.addDownloadJob, job)
      await finished.until((id) => id === controlId)
      finished.stop()
      await fixture.idle()
      return job.installDir
    },
    async idle() {
      // Some jobs wait for a timer, which only fires when the clock advances.
      const stillRunning = () => clock.advance(0).then(running.manager.getRunningJobs)
      await eventually(stillRunning).toEqual([])
    },
    async differences(build, installDir) {
      const found: string[] = []
      for (const [file, content] of Object.entries(build.files)) {
        const bytes = await readFile(path.join(installDir, file)).catch(() => null)
        if (!bytes) found.push(`${file} is missing`)
        else if (!bytes.equals(readAll(content))) found.push(`${file} is wrong`)
      }
      return found
    },
    async restart() {
      await running.manager.stop()
      running = await start()
    },
    async close() {
      await running.manager.stop()
      for (const step of stopSteps) await step()
      await studio.stop()
      await rm(folder, { recursive: true, force: true, maxRetries: 5 })
    },
  }
  return fixture
}
