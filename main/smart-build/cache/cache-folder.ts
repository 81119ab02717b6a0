/** The folder in which the maker's tool keeps what it has downloaded, and the member's say in where that is. */
import { existsSync } from 'node:fs'
import { lstat, mkdir, readdir } from 'node:fs/promises'
import path from 'node:path'

import { MapResourceLock } from '../../../shared/core/locks.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { resolveInside } from '../../files/inside.ts'
import { ensureAndAddWritePrivilege } from '../../frame/data-folders/write-checks.ts'
import { fileLoggerMain } from '../../frame/logs/logs.ts'
import type { SmartBuildManagerOptions, SmartBuildState } from '../manager/state.ts'
import type { ToolRuns } from '../manager/tool-runs.ts'
import { removeWithRetries } from '../remove-folder.ts'
import { loadLocalCacheDirectory, syncLocalCacheDirectory } from '../stores/local-cache-directory.ts'
import { moveContents } from './move-contents.ts'

/** In a folder with other things the cache gets one of its own, so that clearing it takes nothing else along. */
const OWN_FOLDER = 'kelvo-hub-cache'
const MOVE_ATTEMPTS = 3

/** A record that cannot be read leaves the hub with its own folder, rather than with none. */
export async function findCacheFolder({ localCacheDir }: SmartBuildManagerOptions): Promise<string> {
  const { value, error } = await loadLocalCacheDirectory(localCacheDir)
  if (error) {
    const scope = '[smartBuildManager] / loadFromStorageLocalCacheDirectory'
    fileLoggerMain({ scope, type: 'error', message: { error } })
  }
  return value?.path || localCacheDir.getDefaultLocalCacheGameInstallationDir()
}

/** The bytes of all files at any depth. What vanishes meanwhile counts nothing. */
export async function measureFolder(folder: string): Promise<number> {
  const entries = await readdir(folder, { withFileTypes: true }).catch((error: NodeJS.ErrnoException) => {
    if (error.code === 'ENOENT') return []
    throw error
  })
  const sizes = entries.map(async (entry) => {
    const place = path.join(folder, entry.name)
    if (entry.isDirectory()) return measureFolder(place)
    if (!entry.isFile()) return 0
    return lstat(place).then(
      ({ size }) => size,
      () => 0,
    )
  })
  return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0)
}

const isSameFolder = (one: string, other: string) => path.relative(one, other) === ''

async function chooseFolderIn(picked: string): Promise<string> {
  const isEmpty = (await readdir(picked)).length === 0
  return isEmpty ? picked : path.join(picked, OWN_FOLDER)
}

export type CacheFolder = ReturnType<typeof makeCacheFolder>

export function makeCacheFolder(
  state: SmartBuildState,
  options: SmartBuildManagerOptions,
  toolRuns: ToolRuns,
  current: { folder: string },
) {
  const { clock, localCacheDir } = options
  const moveLocalCacheMap = new MapResourceLock<{ moving: true }>()
  async function moveTo(target: string): Promise<boolean> {
    const { folder } = current
    if (!existsSync(folder)) return true
    for (let attempt = 1; attempt <= MOVE_ATTEMPTS; attempt++) {
      try {
        await moveContents(folder, target)
        return true
      } catch (error) {
        const scope = '[smartBuildManager] / changeLocalCacheDirectory / moveDirectoryFailed'
        fileLoggerMain({ scope, type: 'error', message: { error, attempt } })
      }
    }
    // The tool looks for everything in one place.
    await moveContents(target, folder).catch(() => {})
    return false
  }

  async function change(picked: string): Promise<Result<string, null>> {
    const { folder } = current
    if (isSameFolder(folder, picked)) return right(null)
    if (resolveInside(folder, picked)) return left('New path is inside the local cache directory')
    await ensureAndAddWritePrivilege([localCacheDir.getDefaultLocalCacheGameInstallationDir(), folder], clock)
    if (!(await ensureAndAddWritePrivilege([picked], clock))) return left('Create Directory Failed')
    const target = await chooseFolderIn(picked)
    if (isSameFolder(folder, target)) return right(null)

    await toolRuns.stoppedToolsEnded()
    if (!(await moveTo(target))) return left('Move Directory Failed')
    await mkdir(folder, { recursive: true }).catch(() => {})
    await mkdir(target, { recursive: true })
    current.folder = target
    const { error } = await syncLocalCacheDirectory(localCacheDir, { path: target })
    if (error) {
      const scope = '[smartBuildManager] / changeLocalCacheDirectory'
      fileLoggerMain({ scope, type: 'error', message: { error } })
    }
    return right(null)
  }

  return {
    isMoving: (): boolean => moveLocalCacheMap.mapLock.size > 0,
    getLocalCacheDirectory: (): string => current.folder,
    getSizeLocalCacheDirectory: (): Promise<number> => measureFolder(current.folder),

    async clearLocalCacheDirectory(): Promise<true> {
      const scope = '[SmartBuildManager] / clearLocalCacheDirectory'
      const { folder } = current
      fileLoggerMain({ scope, message: ['Running clear cache', folder] })
      try {
        await toolRuns.stoppedToolsEnded()
        await mkdir(folder, { recursive: true })
        for (const name of await readdir(folder)) await removeWithRetries(path.join(folder, name), clock)
        return true
      } catch (error) {
        fileLoggerMain({ scope, type: 'error', message: { error } })
        throw error
      }
    },

    async changeLocalCacheDirectory(picked: string): Promise<Result<string, null>> {
      const isBusy = state.downloadSimpleMap.mapLock.size > 0 || state.stagingMap.mapLock.size > 0
      const busy = left('Ignored - download/staging currently in progress')
      if (isBusy) return busy
      return moveLocalCacheMap.run('1', { moving: true }, () => change(path.resolve(picked))) ?? busy
    },
  }
}
