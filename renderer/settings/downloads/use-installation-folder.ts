import { useMainValue } from '../../foundation/bridge/use-main-value.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { downloadInstallationDirectoriesProxy } from '../../foundation/proxies/proxies.ts'
import { keepBuildsFolder } from '../keep-builds-folder.ts'
import { useSaveSettings } from '../save-settings.ts'

const { getDefaultDirectoryId } = downloadInstallationDirectoriesProxy

const report = reportTo('[settings] / installationFolder')

/** The default folder for new builds. Installed builds stay where they are. */
export function useInstallationFolder() {
  const { tellFailed } = useSaveSettings()
  const [folder, setFolder] = useMainValue(getDefaultDirectoryId)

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
