import { useState } from 'react'
import type { ErrorInfo } from 'react'

import { fileLogger, toReadableJson } from '../../foundation/logging/page-logger.ts'
import { useDiagnostic } from '../data/diagnostics.ts'

const SENT_AT_KEY = 'last-crash-diagnostic-send'
/** One page that crashes at every start must not flood support. */
const PAUSE_MS = 7_200_000

export const isReportDue = (): boolean => !(Date.now() - Number(localStorage.getItem(SENT_AT_KEY)) < PAUSE_MS)

/** Sends support what is known of a page that could not be drawn. */
export function useCrashReport() {
  const { sendDiagnostic } = useDiagnostic()
  const [isSending, setIsSending] = useState(false)

  async function report({ error, info }: { error: unknown; info: ErrorInfo }): Promise<void> {
    if (!isReportDue()) return
    setIsSending(true)
    try {
      const additionalData = toReadableJson({ error: error ?? {}, info: info.componentStack })
      await sendDiagnostic({ outputName: 'hubCrash', additionalData, withTracert: false })
      localStorage.setItem(SENT_AT_KEY, String(Date.now()))
    } catch (thrown) {
      fileLogger({ scope: 'CrashReport / send', type: 'error', message: thrown })
    }
    // Also after a failure: the member needs the way out that the page then shows.
    setIsSending(false)
  }
  return { isSending, report: (failure: Parameters<typeof report>[0]) => void report(failure) }
}
