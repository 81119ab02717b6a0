import type { ReactNode } from 'react'

import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { useAppState } from '../../foundation/state/state.ts'
import { FrameWithTitleBar } from '../../widgets/app/frame.tsx'
import { Login } from './login.tsx'

/** The hub's pages are for members. */
export function SignInGate({ children }: { children: ReactNode }) {
  const { vars } = useAppVars()
  if (useAppState().app.session) return children
  return (
    <FrameWithTitleBar version={vars.APP_VERSION}>
      <Login />
    </FrameWithTitleBar>
  )
}
