/** The folders that a member confirms before the first sign-in. */
import { useEffect, useState } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import {
  downloadInstallationDirectoriesProxy,
  smartBuildManagerProxy,
} from '../../foundation/proxies/proxies.ts'
import { keepBuildsFolder } from '../keep-builds-folder.ts'

interface FirstFolders {
  /** Null until it is loaded. */
  builds: string | null
  smartBuildCache: string | null
  /** The cache can't be moved during a smart-build job. */
  isSmartBuildRunning: boolean
}

export function useFirstFolders() {
  const [folders, setFolders] = useState<FirstFolders>({
    builds: null,
    smartBuildCache: null,
    isSmartBuildRunning: false,
  })
  const change = (part: Partial<FirstFolders>) => setFolders((current) => ({ ...current, ...part }))

  useEffect(() => {
    // Don't overwrite a folder that the member has picked before the answer arrived.
    const begin = (read: Partial<FirstFolders>) =>
      setFolders((current) => ({
        ...current,
        ...read,
        builds: current.builds ?? read.builds ?? null,
        smartBuildCache: current.smartBuildCache ?? read.smartBuildCache ?? null,
      }))
    downloadInstallationDirectoriesProxy
      .getDefaultDirectoryId()
      .then((builds) => begin({ builds }), reportTo('[firstStart] / builds'))
    smartBuildManagerProxy
      .getLocalCacheDirectory()
      .then((smartBuildCache) => begin({ smartBuildCache }), reportTo('[firstStart] / smartBuildCache'))
    smartBuildManagerProxy
      .isProcessRunning()
      .then((isSmartBuildRunning) => begin({ isSmartBuildRunning }), reportTo('[firstStart] / smartBuildJob'))
  }, [])
  return { folders, change }
}

/**
 * Returns false if the folder for builds could not be saved. If only the cache can't be moved, it stays where it is.
 */
export async function keepFolders({ builds, smartBuildCache }: FirstFolders): Promise<boolean> {
  if (builds === null) return false
  try {
    await keepBuildsFolder(builds)
    if (smartBuildCache !== null) {
      const moved = await smartBuildManagerProxy.changeLocalCacheDirectory(smartBuildCache)
      if (isLeft(moved)) report('changeLocalCacheDirectory', moved.left)
    }
    return true
  } catch (thrown) {
    report('keepFolders', thrown)
    return false
  }
}

const report = (step: string, message: unknown) => reportTo(`UpdateDefaultDownloadDir / ${step}`)(message)
