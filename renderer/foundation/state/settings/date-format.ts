import { SettingDateFormat } from '../../../../shared/frame/settings.ts'
import type { AppSetting } from '../../../../shared/frame/settings.ts'
import { changeAppSetting, useAppSettings } from './app-setting.ts'

type DateFormat = NonNullable<AppSetting['preferredDateFormat']>

const onChangeDateFormat = (preferredDateFormat: DateFormat) => changeAppSetting({ preferredDateFormat })

/** Whether dates on all screens begin with the day or the month. */
export function usePreferredDateFormat() {
  const preferredDateFormat = useAppSettings()?.preferredDateFormat ?? SettingDateFormat.US
  return {
    preferredDateFormat,
    isUKDateFormat: preferredDateFormat === SettingDateFormat.UK,
    onChangeDateFormat,
  }
}
