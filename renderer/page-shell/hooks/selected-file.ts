import { useState } from 'react'

import type { Track } from '../../../shared/api/tracks/records.ts'

/** What the member has dropped onto a page, and the track whose card it fell on. */
export function useSelectedFileHook() {
  const [filePath, updateFilePath] = useState<string>()
  const [currentTrack, updateCurrentTrack] = useState<Track>()
  return { filePath, updateFilePath, currentTrack, updateCurrentTrack }
}
