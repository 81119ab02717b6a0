import { useEffect } from 'react'
import type { ReactNode } from 'react'

import { repeat, systemClock } from '../../../shared/core/clock.ts'
import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { lookForNetwork, useAppState } from '../../foundation/state/state.ts'
import { FrameWithTitleBar } from '../../widgets/screen/screen.ts'
import { useNoNetwork } from '../frame/use-no-network.ts'
import { FetchingDataPage, NoNetworkContent, WholeWindow } from '../frame/whole-page-states.tsx'
import { Login } from './login.tsx'

const LOOK_MS = 3000

/**
 * Shown while the main process loads the session or renews its token. The page itself sends no calls yet, so it has to
 * check the network on its own.
 */
function SessionUnknown() {
  const hasNoNetwork = useNoNetwork()
  useEffect(() => repeat(systemClock, LOOK_MS, lookForNetwork), [])
  return <WholeWindow>{hasNoNetwork ? <NoNetworkContent /> : <FetchingDataPage />}</WholeWindow>
}

/** Shows the hub's pages only to members who are signed in. */
export function SignInGate({ children }: { children: ReactNode }) {
  const { vars } = useAppVars()
  const { session, isSessionKnown } = useAppState().app
  if (session) return children
  if (!isSessionKnown) {
    return (
      <FrameWithTitleBar>
        <SessionUnknown />
      </FrameWithTitleBar>
    )
  }
  return (
    <FrameWithTitleBar version={vars.APP_VERSION}>
      <Login />
    </FrameWithTitleBar>
  )
}
