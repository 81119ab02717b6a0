import { useEffect, useState } from 'react'

import { fileLogger } from '../../foundation/logging/page-logger.ts'
import { downloadInstallationDirectoriesProxy } from '../../foundation/proxies/proxies.ts'
import { keepBuildsFolder } from '../keep-builds-folder.ts'
import { useSaveSettings } from '../save-settings.ts'

const { getDefaultDirectoryId } = downloadInstallationDirectoriesProxy

const report = (message: unknown) =>
  fileLogger({ scope: '[settings] / installationFolder', type: 'error', message })

/** Where new builds go when the member says nothing else. Those that are installed stay where they are. */
export function useInstallationFolder() {
  const { tellFailed } = useSaveSettings()
  const [folder, setFolder] = useState<string | null>(null)
  useEffect(() => {
    getDefaultDirectoryId().then((found) => setFolder((picked) => picked ?? found), report)
  }, [])

  async function onPick(picked: string): Promise<void> {
    setFolder(picked)
    try {
      await keepBuildsFolder(picked)
    } catch (error) {
      report(error)
      tellFailed()
      setFolder(await getDefaultDirectoryId())
    }
  }
  return { folder, onPick: (picked: string) => void onPick(picked).catch(report) }
}
