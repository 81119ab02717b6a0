/** Manages all plain builds: knows which are installed, and does everything that changes them. */
import { randomUUID } from 'node:crypto'
import path from 'node:path'

import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Control, ControlMap } from '../../../shared/installers/control.ts'
import type { ZipAppDataRequest } from '../../../shared/installers/download-manager-channels.ts'
import type { DownloadStateTree } from '../../../shared/installers/download-state.ts'
import type { ProgressSummary } from '../../../shared/installers/progress-summary.ts'
import type { DMInitError } from '../../../shared/installers/store-errors.ts'
import type { FindFolder, UsedFolders } from '../folders/folders.ts'
import type { HeldBuilds } from '../held-builds/held-builds.ts'
import { makeLaunches } from '../launch/launches.ts'
import type { Launches, LaunchOptions } from '../launch/launches.ts'
import { makeRememberedGames } from '../launch/running-games.ts'
import { loadManifest, removeUnfinishedWrites } from '../stores/control-files.ts'
import { readControlMapAtStart } from '../stores/control-map.ts'
import type { DownloaderPaths } from '../stores/paths.ts'
import { makeProgressCache } from '../stores/progress-cache.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import { makeControls } from './controls.ts'
import type { Controls } from './controls.ts'
import { makeDownloadStates } from './download-states.ts'
import type { DownloadStates } from './download-states.ts'
import { makeInstallControllers } from './install-controllers.ts'
import type { InstallControllers, InstallsOptions } from './install-controllers.ts'
import { makeInstallRuns } from './install-runs.ts'
import { makeInstalls } from './installs.ts'
import type { Installs } from './installs.ts'
import { createLinkDirectory, removeLinkDirectory } from './links.ts'
import { makeManagerEvents } from './manager-events.ts'
import type { ManagerEvents } from './manager-events.ts'
import { makeManagerLocks } from './manager-locks.ts'
import type { ManagerLocks } from './manager-locks.ts'
import { makeNewInstalls } from './new-installs.ts'
import type { DownloadNews } from './publishers.ts'
import { makeRemovals } from './removals.ts'
import type { Removals } from './removals.ts'
import { finishRenamings, renameFolder } from './renaming.ts'
import type { Renaming } from './renaming.ts'
import { zipAppData } from './support-bundle.ts'
import type { BundleTools } from './support-bundle.ts'
import { makeVerifications } from './verifications.ts'
import type { Verifications } from './verifications.ts'

/**
 * Has to stay the same between versions of the hub, or the next start does not find the games that
 * the last one noted.
 */
const RUNNING_GAMES_FILE = 'dbRunningGames.json'

/**
 * These are spread after the parts when the makers are called. An option with the name of a part,
 * such as events or locks, would silently replace that part.
 */
export interface DownloadManagerOptions extends InstallsOptions, LaunchOptions {
  clock: Clock
  paths: DownloaderPaths
  dropBindings(): void
  bundleTools: BundleTools
  heldBuilds: HeldBuilds
  /** The folders of both installers. The manager adds those of its own builds. */
  usedFolders: UsedFolders
  /**
   * Tells a folder that is there from one that is out of reach, such as on a disconnected drive,
   * so that an absent drive is not taken for a damaged build.
   */
  findFolder: FindFolder
  /**
   * Gets the manifest of an installed build from the backend. Null if there is none, or if the backend cannot be
   * reached.
   */
  fetchManifest(controlId: string): Promise<BuildInfoManifest | null>
  /** False for folders that may also contain other files of the member or the system. */
  isOnlyTheHubs(folder: string): Promise<boolean>
}

/**
 * Made of what the parts offer to the outside. The step that follows games of an earlier hub is
 * left out, because it belongs to the start and has already run when a caller gets the manager.
 */
export interface DownloadManager
  extends
    Installs,
    Verifications,
    Pick<Removals, 'uninstall'>,
    Omit<Launches, 'followGamesOfEarlierHub'>,
    Pick<Controls, 'getControl' | 'saveControl' | 'removeControl'>,
    Pick<InstallControllers, 'setLocalBlocksCacheAddresses'> {
  readonly progressCache: ProgressCache
  /**
   * What the publishers need to tell the page about changes, without access to the operations.
   */
  readonly news: DownloadNews
  generateControlId(): string
  /** Skips unknown and repeated ids. */
  getControls(controlIds: readonly string[]): Control[]
  isInstalling(): boolean
  /** Pauses running installs. The page then resumes them with the new limit. */
  setSpeedLimit(speedLimit: number): void
  /** Pauses all installs. Verifications, removals and games continue. */
  stopAllActivity(): void
  /** Call this before the hub ends. Resolves once everything has stopped and is on disk. */
  endAllWork(): Promise<void>
  /** Resolves once no install is running. */
  installsEnded(): Promise<void>
  renameFolder(renaming: Renaming): Promise<Result<unknown, null>>
  createLinkDirectory: typeof createLinkDirectory
  removeLinkDirectory: typeof removeLinkDirectory
  loadManifest: typeof loadManifest
  /** Uses only what is in memory. */
  makeImmediateDownloadStateTree(controlId: string): DownloadStateTree
  getWrittenLocalData(controlId: string): Promise<ProgressSummary | null>
  /** Returns the path of the support bundle. */
  zipAppData(request: ZipAppDataRequest): Promise<string>
}

/** Fails if the list of installed builds cannot be read. Starting without it would lose every build. */
export async function makeDownloadManager(
  options: DownloadManagerOptions,
): Promise<Result<ReturnType<typeof DMInitError.make>, DownloadManager>> {
  // Read before anything else is made, so a failure leaves no half-started manager behind.
  const controlMap = await readControlMapAtStart(options)
  return isLeft(controlMap) ? controlMap : right(await makeManager(options, controlMap.right))
}

/**
 * The order of the steps is part of the start. Folders are corrected first, then records are
 * loaded, then leftovers of installs are removed, and at last the games that still run are
 * followed. The caller gets the manager only after all of this, so no request can come in between.
 */
async function makeManager(
  options: DownloadManagerOptions,
  controlMap: ControlMap,
): Promise<DownloadManager> {
  const { paths, clock, usedFolders } = options
  // One set of events and locks for all parts. A part with its own locks would not see what the
  // others are doing.
  const events = makeManagerEvents()
  const locks = makeManagerLocks()
  const progressCache = makeProgressCache({ clock })
  const controls = makeControls({ paths, controlMap, events, clock })
  // Has to come before the loop. A build that was moved from builds/renamed to builds/moved just
  // before the hub ended would otherwise go through the rest of the start with its old folder.
  await finishRenamings(controls)
  for (const control of controls.listControls()) {
    // Unfinished writes go before the record is read.
    await removeUnfinishedWrites(control)
    // The result is not needed here. The call fills the cache, which the immediate state tree
    // depends on, as that one never reads from disk.
    await progressCache.load(control)
  }
  const states = makeDownloadStates({ controls, progressCache, locks })
  // Decides if a folder belongs to this build alone. The manager's own builds are listed in
  // usedFolders too, so the id goes along to tell this build from other users. The slower check of
  // the folder only runs if no other user is found.
  const ownsFolder = async ({ appDirectory, controlId }: Control) =>
    usedFolders.findUser(appDirectory, controlId) === null && (await options.isOnlyTheHubs(appDirectory))
  const parts: Parts = { events, locks, progressCache, controls, states, ownsFolder }

  // Made before the installs, because those need removalOf to clear away what an unfinished
  // install has left.
  const { removalOf, stopRemovals, uninstall } = makeRemovals({ ...parts, ...options })
  // The runs are taken out of the rest, so that they do not become part of the manager. Only some
  // of their methods are passed on below.
  const { setLocalBlocksCacheAddresses, runs, ...installs } = await startInstalls(parts, options, removalOf)
  const launches = await startLaunches(parts, options)

  const { getControl, saveControl, removeControl } = controls
  const { summarizeProgress, makeDownloadStateTree, makeImmediateDownloadStateTree } = states
  return {
    ...installs,
    ...makeVerifications({ ...parts, ...options }),
    ...launches,
    uninstall,
    progressCache,
    news: { events, locks, progressCache, getControl, summarizeProgress },
    getControl,
    saveControl,
    removeControl,
    // The set drops repeats and keeps the order of first mention. If only a and b are known, the
    // ids b, a, b, x give the controls of b and a.
    getControls: (controlIds) =>
      [...new Set(controlIds)].map(getControl).filter((control) => control !== null),
    generateControlId: () => randomUUID(),
    setLocalBlocksCacheAddresses,
    // The limit is set before the pause, so an install that is resumed cannot start with the old
    // one.
    setSpeedLimit(speedLimit) {
      options.speedLimitState.setSpeedLimit(speedLimit)
      runs.pauseAll()
    },
    isInstalling: runs.isInstalling,
    stopAllActivity: runs.pauseAll,
    async endAllWork() {
      // Both are told to stop at once, so this takes as long as the slower of the two. If one
      // fails, the promise rejects without waiting for the other.
      await Promise.all([runs.endAll(), stopRemovals()])
    },
    installsEnded: runs.settled,
    renameFolder: (renaming) => renameFolder({ ...parts, usedFolders }, renaming),
    createLinkDirectory,
    removeLinkDirectory,
    loadManifest,
    // Wrapped so that only the id is passed on.
    makeImmediateDownloadStateTree: (controlId) => makeImmediateDownloadStateTree(controlId),
    // Takes the summary of the build itself and leaves out the other entries of the tree.
    getWrittenLocalData: async (controlId) =>
      (await makeDownloadStateTree(controlId)).own.progressShortSummary,
    zipAppData: (request) => zipAppData(getControl(request.controlId ?? ''), request, options.bundleTools),
  }
}

/** The other parts are built from these. Each takes only what it needs. */
interface Parts {
  events: ManagerEvents
  locks: ManagerLocks
  progressCache: ProgressCache
  controls: Controls
  states: DownloadStates
  /**
   * True only if no other build uses the folder and it holds nothing but the hub's files.
   */
  ownsFolder(control: Control): Promise<boolean>
}

/**
 * Also registers the manager's builds as users of their folders, which ownsFolder and the renaming
 * rely on.
 */
async function startInstalls(
  parts: Parts,
  options: DownloadManagerOptions,
  removalOf: Removals['removalOf'],
) {
  const { usedFolders } = options
  const { saveControl, listControls } = parts.controls
  const newInstalls = makeNewInstalls({ ...parts, ...options, removalOf })
  // Runs before installs can be started, so it cannot mistake the files of a running install for
  // leftovers.
  await newInstalls.removeLeftovers()
  // DLC is in the folder of its game.
  const ownBuilds = () =>
    [...listControls(), ...newInstalls.list()].filter(({ parentControlId }) => !parentControlId)
  // Hands over a function and not a list, so each lookup sees the builds of that moment, including
  // new installs that have no saved control yet. With DLC in it, the folder of a game with one DLC
  // would seem to have two users.
  usedFolders.add(() => ownBuilds().map(({ controlId, appDirectory: folder }) => ({ controlId, folder })))

  const controllers = makeInstallControllers({ ...parts, saveControl }, options)
  const runs = makeInstallRuns({ ...parts, controllers })
  const { setLocalBlocksCacheAddresses } = controllers
  const installs = makeInstalls({ ...parts, ...options, runs, newInstalls })
  return { ...installs, runs, setLocalBlocksCacheAddresses }
}

async function startLaunches(parts: Parts, options: DownloadManagerOptions) {
  const { controls, progressCache, locks } = parts
  // For a game whose program cannot be started because it is missing. Does nothing for an unknown
  // control or one without a progress record.
  async function markBroken(controlId: string): Promise<void> {
    const control = controls.getControl(controlId)
    const progress = control && (await progressCache.load(control))
    // If its drive is disconnected, a build seems to have lost all files.
    if (!progress || (await options.findFolder(control.appDirectory)) === 'out of reach') return
    // Only the status changes. The rest of the record is kept, so that a repair can build on it.
    await progressCache.hardSync(control, { ...progress, status: 'broken' })
  }
  const file = path.join(options.paths.getDownloadManagerDataDir(), RUNNING_GAMES_FILE)
  const remembered = makeRememberedGames({ ...options, file })
  // The locks also serve as the list of running games, so launches and the other operations see
  // the same sessions.
  const { followGamesOfEarlierHub, ...launches } = makeLaunches(
    { ...parts, games: locks, remembered, markBroken },
    options,
  )
  // Finished before the launches are handed out, so games that outlived the last hub are known
  // before a new one can start.
  await followGamesOfEarlierHub()
  return launches
}
