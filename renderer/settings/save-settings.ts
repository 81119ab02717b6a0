import { useMemo } from 'react'

import type { AppSetting } from '../../shared/frame/settings.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { changeAppSetting } from '../foundation/state/state.ts'
import { t } from '../texts/texts.ts'

const NOTICE_MS = 4000

/** Saves settings and shows whether that worked. Settings that could not be saved keep their old values. */
export function useSaveSettings() {
  const notify = useNotify()
  return useMemo(() => {
    const tellSaved = (text: string = t('Setting.update.toast.success')) => notify.success(text, NOTICE_MS)
    const tellFailed = (text = 'The application settings could not be saved') => notify.warn(text, NOTICE_MS)
    return {
      tellSaved,
      tellFailed,
      async save(change: Parameters<typeof changeAppSetting>[0]): Promise<boolean> {
        const isSaved = await changeAppSetting(change)
        if (isSaved) tellSaved()
        else tellFailed()
        return isSaved
      },
    }
  }, [notify])
}

export interface TabProps {
  settings: AppSetting
}
