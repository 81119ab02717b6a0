import { useEffect, useEffectEvent, useRef, useState } from 'react'

import type { SmartBuildProgress } from '../../../shared/installers/smart-build-channels.ts'
import type { ProgressSmartBuild } from '../../../shared/installers/smart-build-stores.ts'
import { addSavedProgress } from '../../installation-orchestration/installation-orchestration.ts'
import { useInstallationEngine } from '../engine.ts'
import { isStagingEnd, noteSavedTime, NOTHING_SAVED } from '../face/saved-time.ts'
import { useSmartBuildSavedState } from './card-memory.ts'

interface WorkNow {
  isStaging: boolean
  sizeBytes: number
  savedProgress: ProgressSmartBuild | null
}

/** Collects the figures for a smart build's savings while its progress is shown. */
export function useSavedTimeNotes(controlId: string, { isStaging, sizeBytes, savedProgress }: WorkNow): void {
  const news = useInstallationEngine()?.news
  const { updateState } = useSmartBuildSavedState()
  const notes = useRef(NOTHING_SAVED)
  // Without download reports, either everything was in the cache or the card opened too late. If it opened during
  // staging, we cannot tell.
  const [mayHaveMissedDownload] = useState(isStaging)
  /** Includes what was downloaded before a pause. */
  const joinPauses = useEffectEvent(
    (word: SmartBuildProgress) => addSavedProgress(savedProgress, word) ?? word,
  )
  useEffect(() => {
    if (!news) return
    notes.current = NOTHING_SAVED
    function note(word: SmartBuildProgress) {
      notes.current = noteSavedTime(notes.current, word, Date.now())
      const isUnknown = mayHaveMissedDownload && notes.current.downloadSpeeds.length === 0
      if (!isStagingEnd(word) || isUnknown) return
      const buildSize = notes.current.buildSize || sizeBytes
      updateState({ id: controlId, state: { ...notes.current, buildSize } })
    }
    const stops = [
      news.smartDownload(controlId, (word) => note(joinPauses(word))),
      news.smartStaging(controlId, note),
    ]
    return () => stops.forEach((stop) => stop())
  }, [news, controlId, sizeBytes, updateState, mayHaveMissedDownload])
}
