import { useEffect, useRef } from 'react'

import type { SmartBuildProgress } from '../../../shared/installers/smart-build-channels.ts'
import { useInstallationEngine } from '../engine.ts'
import { isStagingEnd, noteSavedTime, NOTHING_SAVED } from '../face/saved-time.ts'
import { useSmartBuildSavedState } from './card-memory.ts'

/** Listens beside the progress that is drawn, since a word that is missed there would be missed here. */
export function useSavedTimeNotes(controlId: string, sizeBytes: number): void {
  const news = useInstallationEngine()?.news
  const { updateState } = useSmartBuildSavedState()
  const notes = useRef(NOTHING_SAVED)
  useEffect(() => {
    if (!news) return
    notes.current = NOTHING_SAVED
    function note(word: SmartBuildProgress) {
      notes.current = noteSavedTime(notes.current, word, Date.now())
      if (!isStagingEnd(word)) return
      const buildSize = notes.current.buildSize || sizeBytes
      updateState({ id: controlId, state: { ...notes.current, buildSize } })
    }
    const stops = [news.smartDownload(controlId, note), news.smartStaging(controlId, note)]
    return () => stops.forEach((stop) => stop())
  }, [news, controlId, sizeBytes, updateState])
}
