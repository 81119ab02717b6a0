import { useState } from 'react'

import type { Track } from '../../../shared/api/tracks/records.ts'

/** The file or folder that the member has dropped onto a page, and the track on whose card it was dropped. */
export function useSelectedFileHook() {
  const [filePath, updateFilePath] = useState<string>()
  const [currentTrack, updateCurrentTrack] = useState<Track>()
  return { filePath, updateFilePath, currentTrack, updateCurrentTrack }
}
