import { t } from '../../texts/texts.ts'
import { SettingLine, SettingRow, Switch } from '../../widgets/screen/screen.ts'
import { FolderPicker } from '../folder-field.tsx'
import { useSaveSettings } from '../save-settings.ts'
import type { TabProps } from '../save-settings.ts'
import { SwitchRow } from '../setting-controls.tsx'
import { BlocksCacheAddress } from './blocks-cache-address.tsx'
import { SettingBandwidthLimit } from './speed-limit.tsx'
import { useInstallationFolder } from './use-installation-folder.ts'

const automaticUpdates = [
  ['autoUpdateDownloadChannel', t('AppComponent.appSetting.enableAutoUpdate')],
  ['autoUpdateDownloadWhilePlaying', t('AppComponent.appSetting.enableAutoUpdateWhilePlaying')],
  ['autoUpdateDownloadAllGames', t('AppComponent.appSetting.enableAutoUpdateAllGames')],
] as const

export function DownloadSetting({ settings }: TabProps) {
  const { save } = useSaveSettings()
  return (
    <>
      <SettingRow title={t('setting.gameInstallationDirectory.title')}>
        <FolderPicker {...useInstallationFolder()} />
      </SettingRow>
      <BlocksCacheAddress />
      <SettingBandwidthLimit speed={settings.speedSetting} />
      <SettingRow title={t('AppComponent.appSetting.autoUpdate')}>
        {automaticUpdates.map(([field, name]) => (
          <SettingLine key={field} name={name}>
            <Switch
              aria-label={name}
              checked={settings[field]}
              onChange={() => void save({ [field]: !settings[field] })}
            />
          </SettingLine>
        ))}
      </SettingRow>
      <SwitchRow
        title={t('AppComponent.appSetting.deleteEntireFolderTitle')}
        description={t('AppComponent.appSetting.deleteEntireFolderInfo')}
        isOn={settings.deleteEntireFolderOnUninstall}
        onChange={(deleteEntireFolderOnUninstall) => save({ deleteEntireFolderOnUninstall })}
      />
    </>
  )
}
