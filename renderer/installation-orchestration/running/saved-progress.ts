import type { SmartBuildProgress } from '../../../shared/installers/smart-build-channels.ts'
import type { ProgressSmartBuild } from '../../../shared/installers/smart-build-stores.ts'

export const NOTHING_YET: ProgressSmartBuild = {
  current_byte: 0,
  total_byte: 0,
  current_files: 0,
  total_files: 0,
}

/**
 * After a pause the maker's tool only counts what is still missing. This adds what was downloaded before, so that
 * members see the whole download.
 */
export function addSavedProgress(
  saved: ProgressSmartBuild | null,
  news: SmartBuildProgress | null,
): SmartBuildProgress | null {
  if (!saved) return news
  const { current_files, total_files, current_byte, total_byte } = saved
  if (!news) return { current: current_files, total: total_files, current_byte, total_byte }
  const countsBytes = Boolean(news.current_byte && news.total_byte)
  const bytesBefore = total_byte && total_byte - (news.total_byte ?? 0)
  return {
    ...news,
    current: current_files + news.current,
    total: total_files || news.total,
    current_byte: countsBytes ? bytesBefore + (news.current_byte ?? 0) : current_byte,
    total_byte: total_byte || (news.total_byte ?? 0),
  }
}
