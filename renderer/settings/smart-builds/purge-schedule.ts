/** The size limit of the cache, as the member enters it and as it is stored. */
import { DEFAULT_APP_SETTING, MaximumSelectOptions } from '../../../shared/frame/settings.ts'
import type { PurgeSetting } from '../../../shared/frame/settings.ts'
import { convertBytes, convertUnitIntoBytes } from '../../../shared/text/sizes.ts'
import { showScheduleTime } from '../../foundation/state/state.ts'

export interface PurgeEntry {
  isLimited: boolean
  /** As typed. Empty without a limit. */
  gigabytes: string
  /** On a 12-hour clock. */
  time: PurgeSetting['scheduleTime']
}

export function readPurgeSetting({ selectedOption, maximumSize, scheduleTime }: PurgeSetting): PurgeEntry {
  return {
    isLimited: selectedOption === MaximumSelectOptions['maximum-size'],
    gigabytes: maximumSize ? String(convertBytes({ bytes: maximumSize }).gigaBytes) : '',
    time: showScheduleTime(scheduleTime),
  }
}

export function toPurgeSetting({ isLimited, gigabytes, time }: PurgeEntry): PurgeSetting {
  if (!isLimited) return DEFAULT_APP_SETTING.smartBuildSchedulePurgeManagement
  return {
    selectedOption: MaximumSelectOptions['maximum-size'],
    maximumSize: gigabytes === '' ? null : convertUnitIntoBytes(Number(gigabytes), 'GB'),
    scheduleTime: time,
  }
}

/** Null for an invalid text. "0" means no limit and returns an empty text. */
export function readGigabytes(text: string): string | null {
  const gigabytes = Number(text)
  if (gigabytes === 0) return ''
  return gigabytes > 0 && Number.isFinite(gigabytes) ? text : null
}
