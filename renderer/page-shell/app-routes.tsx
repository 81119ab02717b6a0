import { useEffect } from 'react'
import { MemoryRouter } from 'react-router'

import { GoogleAnalyticsInit } from '../foundation/analytics/analytics.ts'
import { useAppVars } from '../foundation/bridge/app-vars.ts'
import { useCorelibState } from '../foundation/hooks/hooks.ts'
import { EmptyDataIcon } from '../icons/app/app-icons.ts'
import { ErrorBoundary } from '../widgets/app/error-boundary.tsx'
import { ErrorNoDataPage } from '../widgets/app/error-content.tsx'
import { FrameWithTitleBar, PreviewSign } from '../widgets/app/frame.tsx'
import { TruncatedTextTooltip } from '../widgets/corelib/text.tsx'

/** The hub has one window without an address bar: its pages have their addresses in memory. */
export function AppRoutes() {
  const { vars } = useAppVars()
  const { updateCorelibState } = useCorelibState()
  const baseUrl = vars.NIMBREL_BASE_URL
  useEffect(() => updateCorelibState({ baseUrl }), [updateCorelibState, baseUrl])

  return (
    <ErrorBoundary version={vars.APP_VERSION}>
      <MemoryRouter>
        <GoogleAnalyticsInit />
        <TruncatedTextTooltip />
        {vars.DIRECTIVE_MARK_PREVIEW_BUILD && <PreviewSign />}
        <FrameWithTitleBar version={vars.APP_VERSION}>
          <ErrorNoDataPage errorImage={<EmptyDataIcon />} errorTitle="The screens are still to come." />
        </FrameWithTitleBar>
      </MemoryRouter>
    </ErrorBoundary>
  )
}
