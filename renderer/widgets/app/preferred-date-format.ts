import { createContext, use } from 'react'

import type { SettingDateFormat } from '../../../shared/frame/settings.ts'

export interface PreferredDateFormat {
  preferredDateFormat: keyof typeof SettingDateFormat
  onChangeDateFormat(format: keyof typeof SettingDateFormat): void
  isUKDateFormat: boolean
}

/** The page provides it from the member's settings; until then the defaults apply. */
export const PreferredDateFormatContext = createContext<PreferredDateFormat>({
  preferredDateFormat: 'US',
  onChangeDateFormat() {},
  isUKDateFormat: false,
})

export const usePreferredDateFormat = (): PreferredDateFormat => use(PreferredDateFormatContext)
