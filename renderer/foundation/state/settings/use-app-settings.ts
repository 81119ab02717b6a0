import { atom, useAtom, useStore } from 'jotai'
import { useEffect } from 'react'

import type { AppSetting, PurgeSetting } from '../../../../shared/frame/settings.ts'
import { getAppSetting } from './app-setting.ts'

const appSettingsAtom = atom<AppSetting | null>(null)

type ScheduleTime = PurgeSetting['scheduleTime']

/** Older settings keep the hour of a 24-hour clock, without a period. */
function addPeriod(time: ScheduleTime): ScheduleTime {
  if (time.period) return time
  const hour = Number(time.hour)
  return hour > 11 ? { ...time, hour: String(hour - 12), period: 'PM' } : { ...time, period: 'AM' }
}

function showSchedule(settings: AppSetting): AppSetting {
  const schedule = settings.smartBuildSchedulePurgeManagement
  const scheduleTime = addPeriod(schedule.scheduleTime)
  return { ...settings, smartBuildSchedulePurgeManagement: { ...schedule, scheduleTime } }
}

/** The settings as the page shows them, null until loaded. Each component that appears loads them again. */
export function useAppSettingsState() {
  const store = useStore()
  useEffect(() => {
    const shown = store.get(appSettingsAtom)
    const take = (stored: AppSetting) => {
      // What the member has changed meanwhile is newer.
      const isUntouched = store.get(appSettingsAtom) === shown
      if (isUntouched) store.set(appSettingsAtom, showSchedule(stored))
    }
    getAppSetting().then(take, console.error)
  }, [store])
  return useAtom(appSettingsAtom)
}
