/** Manages the folder in which the maker's tool caches its downloads. The member can move and clear it. */
import { existsSync } from 'node:fs'
import { readdir, realpath, rmdir } from 'node:fs/promises'
import path from 'node:path'

import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { measureFolder } from '../../files/folder-size.ts'
import { resolveInside } from '../../files/inside.ts'
import { removePatiently } from '../../files/remove-patiently.ts'
import { CACHE_FOLDER_NAME } from '../../frame/data-folders/own-folders.ts'
import { ensureAndAddWritePrivilege } from '../../frame/data-folders/write-checks.ts'
import { smartBuildLog, managerLog } from '../log.ts'
import type { Drives } from '../manager/drives.ts'
import type { Jobs } from '../manager/jobs.ts'
import type { SmartBuildManagerOptions, SmartBuildManagerState } from '../manager/state.ts'
import type { ToolRuns } from '../manager/tool-runs.ts'
import { loadLocalCacheDirectory, syncLocalCacheDirectory } from '../stores/local-cache-directory.ts'
import type { DirectoryLocalCache } from '../stores/local-cache-directory.ts'
import type { DiskChecks } from './disk-checks.ts'
import { moveContents } from './move-contents.ts'

const MOVE_ATTEMPTS = 3
/** Practically empties the cache. A limit of 0 could be taken for no limit. */
const SMALLEST_CACHE_BYTES = '1'

/** Returns the default folder if the member's choice cannot be read. */
export async function findCacheFolder({
  localCacheDir,
}: SmartBuildManagerOptions): Promise<DirectoryLocalCache> {
  const { value, error } = await loadLocalCacheDirectory(localCacheDir)
  if (error) {
    smartBuildLog.error('loadFromStorageLocalCacheDirectory', { error })
  }
  return value && path.isAbsolute(value.path)
    ? value
    : { path: localCacheDir.getDefaultLocalCacheGameInstallationDir() }
}

const isSameFolder = (one: string, other: string) => path.relative(one, other) === ''

/** Different paths may lead to the same folder, through links or other spellings of its name. */
const findRealPath = (folder: string) => realpath(folder).catch(() => folder)

interface CacheWork {
  toolRuns: ToolRuns
  diskChecks: DiskChecks
  drives: Drives
  jobs: Jobs
}

export function makeCacheFolder(
  { cache }: SmartBuildManagerState,
  { clock, libsBindingsStore, localCacheDir }: SmartBuildManagerOptions,
  { toolRuns, diskChecks, drives, jobs }: CacheWork,
) {
  const defaultFolder = localCacheDir.getDefaultLocalCacheGameInstallationDir()
  const tool = libsBindingsStore.nimbrelCLISmartBuildBinding

  /** False for a folder of the member's own, into which an earlier version of the hub has put the cache directly. */
  const isOwnFolder = (folder: string) =>
    path.basename(folder) === CACHE_FOLDER_NAME || isSameFolder(folder, defaultFolder)

  /** Only the tool can distinguish its own files there from the member's. */
  async function emptyForeignFolder(cacheDir: string): Promise<void> {
    const run = tool.maximumSchedulePurgeManagement({ cacheSizeLimit: SMALLEST_CACHE_BYTES, cacheDir })
    const end = await run.endPromise
    if (isLeft(end)) throw new Error(`The tool has not emptied its cache (${end.left})`)
  }

  async function saveRecord(record: DirectoryLocalCache): Promise<boolean> {
    const { error } = await syncLocalCacheDirectory(localCacheDir, record)
    if (error) smartBuildLog.error('changeLocalCacheDirectory', { error })
    return !error
  }

  async function moveFiles(from: string, to: string): Promise<boolean> {
    if (!existsSync(from)) return true
    if (!isOwnFolder(from)) return startAnew(from)
    for (let attempt = 1; attempt <= MOVE_ATTEMPTS; attempt++) {
      try {
        await moveContents(from, to)
        return true
      } catch (error) {
        smartBuildLog.error('changeLocalCacheDirectory / moveDirectoryFailed', { error, attempt })
      }
    }
    // Moves everything back, because the tool needs all files in one folder.
    await moveContents(to, from)
      .then(() => rmdir(to))
      .catch(() => {})
    return false
  }

  /** The new cache starts empty, because the hub cannot know which files in the old folder belong to it. */
  async function startAnew(from: string): Promise<true> {
    await emptyForeignFolder(from).catch((error: unknown) =>
      smartBuildLog.error('changeLocalCacheDirectory', { error, from }),
    )
    return true
  }

  /**
   * The record contains both folders while files are being moved, so that an interrupted move continues at the next
   * start.
   */
  async function move(from: string, to: string): Promise<Result<string, null>> {
    diskChecks.stopQueries()
    await toolRuns.stoppedToolsEnded()
    const isMoved = (await saveRecord({ path: to, movedFrom: from })) && (await moveFiles(from, to))
    cache.folder = isMoved ? to : from
    for (const folder of [from, cache.folder]) await drives.makeFolder(folder)
    await saveRecord({ path: cache.folder })
    return isMoved ? right(null) : left('Move Directory Failed')
  }

  /** If one of the drives is disconnected, both folders stay as they are, and the next start tries again. */
  async function finishMove(from: string): Promise<Result<string, null>> {
    const isWaiting = (await drives.isAway(from)) || !(await drives.makeFolder(cache.folder))
    return isWaiting ? right(null) : move(from, cache.folder)
  }

  async function change(picked: string): Promise<Result<string, null>> {
    const { folder } = cache
    if (isSameFolder(folder, picked)) return right(null)
    const own = (await drives.isAway(folder)) ? [defaultFolder] : [defaultFolder, folder]
    await ensureAndAddWritePrivilege(own, clock)
    if (!(await ensureAndAddWritePrivilege([picked], clock))) return left('Create Directory Failed')

    const inner = isOwnFolder(picked) ? '' : CACHE_FOLDER_NAME
    const from = await findRealPath(folder)
    const to = path.join(await findRealPath(picked), inner)
    if (isSameFolder(from, to)) return right(null)
    if (resolveInside(from, to)) return left('New path is inside the local cache directory')
    return move(folder, path.join(picked, inner))
  }

  /** Jobs that are added during the move wait until it has ended. Null if a job is already running. */
  function moveAlone(work: () => Promise<Result<string, null>>): Promise<Result<string, null>> | null {
    return jobs.runAlone('move of the cache', () => {
      cache.isMoving = true
      return work().finally(() => (cache.isMoving = false))
    })
  }

  async function clear(): Promise<true> {
    const { folder } = cache
    managerLog.debug('clearLocalCacheDirectory', ['Running clear cache', folder])
    try {
      await toolRuns.stoppedToolsEnded()
      if (!(await drives.makeFolder(folder))) throw new Error('The drive of the cache is not connected')
      if (!isOwnFolder(folder)) {
        await emptyForeignFolder(folder)
        return true
      }
      // Removes as much as possible, even if another program holds some of the files.
      const removals = (await readdir(folder)).map((name) =>
        removePatiently(path.join(folder, name), { clock }),
      )
      await Promise.allSettled(removals)
      await Promise.all(removals)
      return true
    } catch (error) {
      managerLog.error('clearLocalCacheDirectory', { error })
      throw error
    }
  }

  return {
    getLocalCacheDirectory: (): string => cache.folder,
    getSizeLocalCacheDirectory: (): Promise<number> => measureFolder(cache.folder),
    /** Rejects while a job is running, which may be filling the cache. Later jobs wait. */
    async clearLocalCacheDirectory(): Promise<true> {
      const clearing = jobs.runAlone('clearing of the cache', clear)
      if (!clearing) throw new Error('The cache is in use')
      return clearing
    },
    async changeLocalCacheDirectory(picked: string): Promise<Result<string, null>> {
      if (!path.isAbsolute(picked)) return left('Create Directory Failed')
      const moving = moveAlone(() => change(path.resolve(picked)))
      return moving ?? left('Ignored - download/staging currently in progress')
    },
    /** For a move that was interrupted when the hub ended. */
    finishMove: (from: string): void => void moveAlone(() => finishMove(from)),
  }
}
