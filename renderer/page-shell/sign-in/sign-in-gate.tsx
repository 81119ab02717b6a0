import type { ReactNode } from 'react'

import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { useAppState } from '../../foundation/state/state.ts'
import { EmptyDataIcon } from '../../icons/app/app-icons.ts'
import { ErrorNoDataPage } from '../../widgets/app/error-content.tsx'
import { FrameWithTitleBar } from '../../widgets/app/frame.tsx'

/** The hub's pages are for members. */
export function SignInGate({ children }: { children: ReactNode }) {
  const { vars } = useAppVars()
  if (useAppState().app.session) return children
  return (
    <FrameWithTitleBar version={vars.APP_VERSION}>
      <ErrorNoDataPage errorImage={<EmptyDataIcon />} errorTitle="The sign-in is still to come." />
    </FrameWithTitleBar>
  )
}
