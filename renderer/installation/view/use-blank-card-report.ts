import { useCallback, useLayoutEffect, useRef } from 'react'

import { blankCardLogger, reportTo } from '../../foundation/logging/page-logger.ts'
import type { InstallationEngine } from '../engine.ts'
import type { CardKnown } from '../face/card-known.ts'

const TOGETHER_MS = 1000

/** If several cards are blank at the same time, the cause is the same and one report is enough. */
let reported = -Infinity

function isFirst(): boolean {
  const now = performance.now()
  const isAlone = now - reported > TOGETHER_MS
  if (isAlone) reported = now
  return isAlone
}

/** Returns a callback that reports a card which has been blank for minutes. The callback never changes. */
export function useBlankCardReport(known: CardKnown, engine: InstallationEngine | null) {
  const newest = useRef({ known, engine })
  useLayoutEffect(() => void (newest.current = { known, engine }))
  return useCallback((minutes: number) => {
    const { installation, actions, ...others } = newest.current.known
    blankCardLogger({ installation, actions: [...actions], ...others })
    const controlId = installation.controlReference?.controlId ?? installation.current?.binding.controlId
    const diagnostic = { outputName: `blankCardIn${minutes}min`, withSmartBuildLog: true }
    if (!isFirst()) return
    newest.current.engine?.actionApis
      .sendDiagnostic({ ...diagnostic, ...(controlId && { controlId }) })
      .catch(reportTo('[installation] / blankCard'))
  }, [])
}
