import { number } from '../../../shared/core/codec.ts'
import type { ErrorInfo } from 'react'

import { reportTo, toReadableJson } from '../../foundation/logging/page-logger.ts'
import { useDiagnostic } from '../data/diagnostics.ts'
import { keptHere, useTask } from '../../foundation/hooks/hooks.ts'

const sentAt = keptHere('last-crash-diagnostic-send', number, 0)
/** Sends at most one report in two hours, so that a page that crashes at every start doesn't flood support. */
const PAUSE_MS = 7_200_000

export const isReportDue = (): boolean => Date.now() - sentAt.get() >= PAUSE_MS

/** Sends support a report about a page that crashed while rendering. */
export function useCrashReport() {
  const { sendDiagnostic } = useDiagnostic()
  const { isBusy, run } = useTask()

  async function report({ error, info }: { error: unknown; info: ErrorInfo }): Promise<void> {
    try {
      const additionalData = toReadableJson({ error: error ?? {}, info: info.componentStack })
      await sendDiagnostic({ outputName: 'hubCrash', additionalData, withTracert: false })
      sentAt.set(Date.now())
    } catch (thrown) {
      reportTo('CrashReport / send')(thrown)
    }
  }
  return {
    isSending: isBusy,
    report(failure: Parameters<typeof report>[0]): void {
      if (isReportDue()) run(() => report(failure))
    },
  }
}
