import { useTask } from '../../foundation/hooks/hooks.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { ActionAppProxy, downloadManagerProxy } from '../../foundation/proxies/proxies.ts'
import { t } from '../../texts/texts.ts'
import { Button, SettingRow } from '../../widgets/screen/screen.ts'
import { useSaveSettings } from '../save-settings.ts'

function readValue(stored: string): unknown {
  try {
    return JSON.parse(stored)
  } catch {
    return stored
  }
}

function collectLocalStorage(): Record<string, unknown> {
  const keys = Array.from({ length: localStorage.length }, (_, index) => localStorage.key(index) ?? '')
  const entries = keys.map((key) => [key, localStorage.getItem(key)] as const)
  return Object.fromEntries(entries.flatMap(([key, stored]) => (stored ? [[key, readValue(stored)]] : [])))
}

/** Packs the logs for support into an archive, and opens its folder. */
async function showLog(): Promise<void> {
  const file = await downloadManagerProxy.zipAppData({
    outputName: 'Kelvo-Hub-log',
    withSmartBuildLog: true,
    logAgeInDays: 2,
    withOsInfo: true,
    withTracert: true,
    additionalData: { localStorage: collectLocalStorage() },
  })
  if (file) await ActionAppProxy.openPath(file)
}

export function ApplicationLog() {
  const { isBusy, run } = useTask()
  const { tellFailed } = useSaveSettings()
  async function getLog() {
    try {
      await showLog()
    } catch (error) {
      reportTo('[settings] / getLog')(error)
      tellFailed(t('setting.appSetting.getLog.failed'))
    }
  }
  return (
    <SettingRow
      title={t('AppComponent.appSetting.applicationLog')}
      control={
        <Button buttonVariant="secondary" isLoading={isBusy} onClick={() => run(getLog)}>
          {t('setting.appSetting.getLog.button')}
        </Button>
      }
    />
  )
}
