/** Installation folders and disk space, for the installers and for the page. */
import { release } from 'node:os'
import path from 'node:path'

import { isRight } from '../../../shared/core/result.ts'
import { DownloadInstallationDirectoriesChannels } from '../../../shared/installers/installation-directories.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import { service } from '../../frame/hub.ts'
import type { Feature } from '../../frame/hub.ts'
import { partLog } from '../../frame/logs/scoped-log.ts'
import { DownloadManagerPathsHelper } from '../stores/paths.ts'
import { askDiskUsageWorker } from './ask-worker.ts'
import { makeDiskSpace } from './disk-space.ts'
import { getDiskUsageModulePath, loadDiskUsageModule } from './disk-usage-module.ts'
import type { DiskUsageModule } from './disk-usage-module.ts'
import { makeFindFolder } from './find-folder.ts'
import type { FindFolder } from './find-folder.ts'
import { makeDownloadInstallationDirectories } from './installation-directories.ts'
import type { DownloadInstallationDirectories } from './installation-directories.ts'
import { runTool } from './run-tool.ts'
import { loadOrStartOver } from './start-over.ts'
import { makeUsedFolders, usedFolders } from './used-folders.ts'

const log = partLog('nativeDiskUsage')

export type { DownloadInstallationDirectories } from './installation-directories.ts'
export type { DiskSpace } from './disk-space.ts'
export { hasNoPlace, makeFindFolder } from './find-folder.ts'
export type { FindFolder } from './find-folder.ts'
export { makeUsedFolders, usedFolders } from './used-folders.ts'
export type { UsedFolders } from './used-folders.ts'

/**
 * Both files lie in the download manager's data folder. This one holds the folders and the
 * default, the other is the folder finder's.
 */
const DB_DIRECTORY_FILENAME = 'dbdirectory.json'
const DRIVES_FILENAME = 'dbDrives.json'

export const installationDirectories = service<DownloadInstallationDirectories>('installation directories')
/** Finds out whether a folder is gone or only out of reach. */
export const folderFinder = service<FindFolder>('folder finder')

/**
 * Turns every failure to load into null, which start hands to makeDiskSpace, so a hub without a
 * usable module still starts. The log level separates the two cases: a missing module is a debug
 * entry, one that is there but does not load is an error.
 */
function loadModuleOnce(file: string): DiskUsageModule | null {
  try {
    return loadDiskUsageModule(file)
  } catch (thrown) {
    // Some hubs come without the module, and use the system's own tools.
    if ((thrown as NodeJS.ErrnoException).code === 'MODULE_NOT_FOUND') {
      log.debug('require', `Disk usage module not found at ${file}`)
    } else {
      log.error('require', { error: thrown })
    }
    return null
  }
}

/**
 * Most methods are bound as bare functions, detached from their object, so they must not rely on
 * "this".
 */
function makeDownloadInstallationDirectoriesMainIpc(
  bridge: MainBridge,
  directories: DownloadInstallationDirectories,
  findFolder: FindFolder,
): void {
  bridge.bindEndpoints(DownloadInstallationDirectoriesChannels, {
    getDirectoryList: directories.getDirectoryList,
    getDefaultDirectoryId: directories.getDefaultDirectoryId,
    getDefaultDirectory: directories.getDefaultDirectory,
    getDiskUsage: directories.getDiskUsage,
    getAllDiskUsage: directories.getAllDiskUsage,
    // This only changes the list in memory, and the page has to call syncDirectory to save it. The
    // search uses the resolved path from the result instead of the page's text: for "D:\Games" it
    // looks for "D:\Games\build". A refused folder is not searched for, and its error goes back to
    // the page as it is.
    async addNewDirectory(folder) {
      const added = await directories.addNewDirectory(folder)
      // Looking for any build there makes the hub remember the drive, which may be disconnected when the first build
      // is installed.
      if (isRight(added)) await findFolder(path.join(added.right.newDirectoryPath, 'build'))
      return added
    },
    syncDirectory: directories.syncDirectory,
    loadFromStorage: directories.loadFromStorage,
    removeDirectory: directories.removeDirectory,
    setDefaultDirectory: directories.setDefaultDirectory,
    checkFolderExistence: directories.checkFolderExistence,
    findFolder,
  })
}

export const installationDirectoriesFeature: Feature = {
  name: 'installation directories',
  channels: [DownloadInstallationDirectoriesChannels],
  // The order matters: the list is loaded before other features can get the service, and the
  // page's calls are bound last, when both the list and the folder finder are ready.
  async start(hub) {
    const { appVars, libs, machine, shell } = hub
    // The same file is loaded here, in this process, and named to the worker below.
    const moduleFile = getDiskUsageModulePath(libs.getLibsDirPath(), libs.platform)
    const paths = DownloadManagerPathsHelper.make(hub.use(dataDirPaths))
    const file = path.join(paths.getDownloadManagerDataDir(), DB_DIRECTORY_FILENAME)
    // Starts with an empty list and the built-in folder as the default. Saved folders only appear
    // after the load below.
    const directories = makeDownloadInstallationDirectories({
      machine,
      file,
      builtInDir: paths.getDefaultGameInstallationDir(),
      diskSpace: makeDiskSpace({
        platform: machine.platform,
        env: machine.env,
        release: release(),
        nativeModule: loadModuleOnce(moduleFile),
        // A function, so the worker is not asked while the service is being put together, but when
        // makeDiskSpace calls it.
        askWorker: () =>
          askDiskUsageWorker({ moduleFile, clock: machine.clock, startScript: shell.startScript }),
        runTool,
      }),
    })
    // Returns only once the list has been loaded. On a first start there is no file, and the
    // defaults apply without a dialog. An unusable file brings up a dialog, and the load is
    // repeated after the member's answer.
    await loadOrStartOver({ directories, file, productName: appVars.vars.PRODUCT_NAME, shell })
    hub.provide(installationDirectories, directories)
    hub.provide(usedFolders, makeUsedFolders(machine.platform))
    const drivesFile = path.join(paths.getDownloadManagerDataDir(), DRIVES_FILENAME)
    // The finder is bound to the page as well as provided to other features, so both work with the
    // same instance and its one file of drives.
    const findFolder = hub.provide(
      folderFinder,
      await makeFindFolder({ file: drivesFile, clock: machine.clock }),
    )
    makeDownloadInstallationDirectoriesMainIpc(hub.bridge, directories, findFolder)
  },
}
