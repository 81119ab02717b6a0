import type { SmartBuildProgress } from '../../../shared/installers/smart-build-channels.ts'

/** Figures of a smart build's download and staging, as its card has seen them last. */
export interface SmartBuildSavedState {
  /** In bytes. */
  downloadSize: number
  /** In bytes per second. */
  downloadSpeeds: number[]
  buildSize: number
  /** In milliseconds since 1970. */
  stagingStartTime: number
  stagingEndTime: number
}

export const NOTHING_SAVED: SmartBuildSavedState = {
  downloadSize: 0,
  downloadSpeeds: [],
  buildSize: 0,
  stagingStartTime: 0,
  stagingEndTime: 0,
}

export const isStagingEnd = ({ status }: SmartBuildProgress): boolean => status === 'stage_finish'

/** Adds a progress report of the maker's tool to the figures. */
export function noteSavedTime(
  notes: SmartBuildSavedState,
  news: SmartBuildProgress,
  now: number,
): SmartBuildSavedState {
  const { status, total_byte = 0, rate = 0 } = news
  switch (status) {
    case 'downloading cache':
      return { ...notes, downloadSize: total_byte, downloadSpeeds: [...notes.downloadSpeeds, rate] }
    case 'staging files':
      return { ...notes, buildSize: total_byte, stagingStartTime: notes.stagingStartTime || now }
    case 'stage_finish':
      return { ...notes, stagingEndTime: now }
    default:
      return notes
  }
}
