/** The folders that the member installs builds into, and the default one among them. */
import { lstat } from 'node:fs/promises'

import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { DirectoryMapCodec } from '../../../shared/frame/directories.ts'
import type { Directory, DirectoryMap } from '../../../shared/frame/directories.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import type { AddedDirectory } from '../../../shared/installers/installation-directories.ts'
import { loadImpl, syncImpl } from '../../files/single-file.ts'
import type { SyncResult } from '../../files/single-file.ts'
import { getProgramDataDir } from '../../frame/data-folders/data-dir-paths.ts'
import { ensureAndAddWritePrivilege } from '../../frame/data-folders/write-checks.ts'
import type { DiskSpace } from './disk-space.ts'
import { areNested, isWithin, pathRulesOf } from './nesting.ts'

const CREATE_FAILED = 'Create Directory Failed'
const IS_RELATIVE = 'New path is relative to other registered download directories'

export interface InstallationDirectoriesOptions {
  machine: { platform: NodePlatform; env: Record<string, string | undefined>; clock?: Clock }
  /** The file of the list. */
  file: string
  /** Always offered first, but not part of the list itself. */
  builtInDir: string
  diskSpace: DiskSpace
}

export interface DownloadInstallationDirectories extends DiskSpace {
  getDirectoryList(): Directory[]
  /** Chooses a default folder if there is none, and saves the choice. */
  getDefaultDirectoryId(): string
  /** The built-in folder if the default is no longer on the list. */
  getDefaultDirectory(): string
  addNewDirectory(folder: string): Promise<Result<string, AddedDirectory>>
  /** Never removes the default folder. */
  removeDirectory(folders: readonly Directory[]): Directory[]
  setDefaultDirectory(folder: Directory): Directory[]
  /** Saves all changes, which are only in memory until then. */
  syncDirectory(): Promise<SyncResult>
  /** Discards unsaved changes. Rejects if the file exists but cannot be used. */
  loadFromStorage(): Promise<void>
  checkFolderExistence(folder: string): Promise<boolean>
}

export function makeDownloadInstallationDirectories({
  machine,
  file,
  builtInDir,
  diskSpace,
}: InstallationDirectoriesOptions): DownloadInstallationDirectories {
  const { platform, clock = systemClock } = machine
  let directories: DirectoryMap = { map: [], default: builtInDir }

  const isRegistered = (folder: string) => directories.map.some((registered) => registered.path === folder)

  /**
   * Earlier versions kept builds in ProgramData, and the hub moves them away from there. It would do the same with
   * builds in a new folder there.
   */
  function isInProgramData(folder: string): boolean {
    const programData = platform === 'darwin' ? null : getProgramDataDir(machine)
    return programData !== null && isWithin(programData, folder, platform)
  }

  const service: DownloadInstallationDirectories = {
    ...diskSpace,
    getDirectoryList: () => [{ path: builtInDir }, ...directories.map],
    getDefaultDirectoryId() {
      if (directories.default === '') {
        directories = { ...directories, default: directories.map[0]?.path ?? builtInDir }
        void service.syncDirectory()
      }
      return directories.default
    },
    getDefaultDirectory: () => (isRegistered(directories.default) ? directories.default : builtInDir),
    async addNewDirectory(folder) {
      if (!pathRulesOf(platform).isAbsolute(folder) || isInProgramData(folder)) return left(CREATE_FAILED)
      if (directories.map.some(({ path }) => areNested(path, folder, platform))) return left(IS_RELATIVE)
      if (!(await ensureAndAddWritePrivilege([folder], clock))) return left(CREATE_FAILED)
      const newDirectoryPath = pathRulesOf(platform).resolve(folder)
      directories = { ...directories, map: [...directories.map, { path: newDirectoryPath }] }
      return right({ list: service.getDirectoryList(), newDirectoryPath })
    },
    removeDirectory(folders) {
      const unwanted = new Set(folders.map(({ path }) => path))
      const stays = ({ path }: Directory) => path === directories.default || !unwanted.has(path)
      directories = { ...directories, map: directories.map.filter(stays) }
      return service.getDirectoryList()
    },
    setDefaultDirectory({ path }) {
      directories = { ...directories, default: path }
      return service.getDirectoryList()
    },
    syncDirectory: () => syncImpl(file, directories),
    async loadFromStorage() {
      const { value, error } = await loadImpl(file, DirectoryMapCodec)
      if (error) {
        throw new Error(`The installation folders cannot be read (${error.load.data})`, { cause: error })
      }
      directories = value ?? { map: [], default: builtInDir }
    },
    checkFolderExistence,
  }
  return service
}

const IS_ABSENT = new Set(['ENOENT', 'ENOTDIR'])

/** False for a link to a folder. */
async function checkFolderExistence(folder: string): Promise<boolean> {
  try {
    return (await lstat(folder)).isDirectory()
  } catch (thrown) {
    if (IS_ABSENT.has((thrown as NodeJS.ErrnoException).code ?? '')) return false
    throw new Error(`Failed to check folder ${JSON.stringify(thrown)}`, { cause: thrown })
  }
}
