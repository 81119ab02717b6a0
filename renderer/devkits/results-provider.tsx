import { useEffect, useEffectEvent } from 'react'
import type { ReactNode } from 'react'

import { UICustomizationHelper, useUICustomization } from '../foundation/customization/customization.tsx'
import { ToastNotificationSuite, UNTIL_CLOSED_MS } from '../foundation/overlay/overlay.ts'
import type { DevkitResult } from './kit/results.ts'
import { platforms } from './platforms.ts'

/**
 * Shows the results of installs and launches on devkits, wherever the member is in the hub. The cards show only the
 * current state, and may be closed by then.
 */
export function DevkitResultsProvider({ children }: { children: ReactNode }) {
  const toasts = ToastNotificationSuite.use()
  const appName = UICustomizationHelper.renderProductLabel(useUICustomization())
  const tell = useEffectEvent(({ text, isSuccess = false, isDeployFailure, details }: DevkitResult) =>
    toasts?.add({
      content: text,
      type: isSuccess ? ToastNotificationSuite.Type.positive : ToastNotificationSuite.Type.negative,
      enableCloseIcon: true,
      timeOut: isDeployFailure
        ? UNTIL_CLOSED_MS
        : ToastNotificationSuite.getDefaultTimeoutByTextLength(text.length),
      ...(details && { contentDetails: details }),
    }),
  )
  useEffect(() => {
    const stops = platforms.map(({ hearResults }) => hearResults?.((result) => tell(result), appName))
    return () => stops.forEach((stop) => stop?.())
  }, [appName])
  return children
}
