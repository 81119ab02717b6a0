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

/** The main process may be renewing the member's token, so no call of the page finds that the network is missing. */
function SessionUnknown() {
  const hasNoNetwork = useNoNetwork()
  useEffect(() => repeat(systemClock, LOOK_MS, lookForNetwork), [])
  return <WholeWindow>{hasNoNetwork ? <NoNetworkContent /> : <FetchingDataPage />}</WholeWindow>
}

/** The hub's pages are for members. */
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
