import { useState } from 'react'

import type { AppVars } from '../../../shared/frame/app-vars.ts'
import { useAppVars } from '../bridge/app-vars.ts'
import { useAppState } from '../state/state.ts'
import { makeGoogleAnalyticsClient } from './client.ts'
import { GoogleAnalyticsImpl } from './google-analytics.tsx'

const makeClient = ({ vars, runtime }: AppVars) =>
  makeGoogleAnalyticsClient({
    trackingID: vars.GOOGLE_TRACKING_ID ?? '',
    appVersion: `${vars.PRODUCT_NAME} - ${vars.APP_VERSION}`,
    debugMode: vars.DIRECTIVE_DEVELOPMENT_MODE,
    // Windows names the machine in the first, other systems in the second.
    computerName: runtime['COMPUTERNAME'] ?? runtime['HOSTNAME'] ?? '',
  })

/** The page's one analytics connection. It stands inside the router and sees every page and every press. */
export function GoogleAnalyticsInit() {
  const appVars = useAppVars()
  const { user, session } = useAppState().app
  const [client] = useState(() => makeClient(appVars))
  // After a forced sign-out the record stays until the next member signs in.
  const member = session && user
  return <GoogleAnalyticsImpl user={member} namespace={session?.namespace ?? null} googleAnalytic={client} />
}
