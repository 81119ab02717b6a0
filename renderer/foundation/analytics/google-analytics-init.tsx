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
    // Windows has the machine's name in the first variable, other systems in the second.
    computerName: runtime['COMPUTERNAME'] ?? runtime['HOSTNAME'] ?? '',
  })

/** Connects the page to analytics. Rendered once inside the router, where it sees every page change and click. */
export function GoogleAnalyticsInit() {
  const appVars = useAppVars()
  const { user, session } = useAppState().app
  const [client] = useState(() => makeClient(appVars))
  // After a forced sign-out, `user` still holds the last member until the next one signs in.
  const member = session && user
  return <GoogleAnalyticsImpl user={member} namespace={session?.namespace ?? null} googleAnalytic={client} />
}
