import { t } from '../../texts/texts.ts'
import { SettingRow } from '../../widgets/screen/screen.ts'
import { useSaveSettings } from '../save-settings.ts'
import type { TabProps } from '../save-settings.ts'
import { Choices, SwitchRow } from '../setting-controls.tsx'
import { ApplicationLog } from './application-log.tsx'
import { useAutostart } from './autostart.ts'

const dateFormats = [
  { value: 'US', label: t('setting.appSetting.dateFormat.ddMMMYYY') },
  { value: 'UK', label: t('setting.appSetting.dateFormat.mmmDDYYY') },
] as const

export function GeneralSetting({ settings }: TabProps) {
  const { save } = useSaveSettings()
  const autostart = useAutostart(settings.autoStartNimbrelOnWinStart)
  return (
    <>
      <SettingRow title={t('AppComponent.appSetting.preferredDateFormat')}>
        <Choices
          name={t('AppComponent.appSetting.preferredDateFormat')}
          options={dateFormats}
          chosen={settings.preferredDateFormat}
          onChoose={(preferredDateFormat) => save({ preferredDateFormat })}
        />
      </SettingRow>
      <ApplicationLog />
      <SwitchRow
        title={t('AppComponent.appSetting.psAutoRedeploy')}
        description={t('setting.appSetting.helperAutoRedeploy')}
        isOn={settings.autoRedeployPlaystation}
        onChange={(autoRedeployPlaystation) => save({ autoRedeployPlaystation })}
      />
      <SwitchRow title={t('AppComponent.appSetting.launchTitle')} {...autostart} />
      <SwitchRow
        title={t('AppComponent.appSetting.autoUpdateTitle')}
        description={t('AppComponent.appSetting.autoUpdateTooltip')}
        isOn={settings.enableHubAutoUpdate}
        onChange={(enableHubAutoUpdate) => save({ enableHubAutoUpdate })}
      />
    </>
  )
}
