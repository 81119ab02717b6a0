import { useState } from 'react'

import type { AppVars } from '../../../shared/frame/app-vars.ts'
import { useAppVars } from '../bridge/app-vars.ts'
import { makeGoogleAnalyticsClient } from './client.ts'
import type { AnalyticUser } from './client.ts'
import { GoogleAnalyticsImpl } from './google-analytics.tsx'

const makeClient = ({ vars, runtime }: AppVars) =>
  makeGoogleAnalyticsClient({
    trackingID: vars.GOOGLE_TRACKING_ID ?? '',
    appVersion: `${vars.PRODUCT_NAME} - ${vars.APP_VERSION}`,
    debugMode: vars.DIRECTIVE_DEVELOPMENT_MODE,
    // Windows names the machine in the first, other systems in the second.
    computerName: runtime['COMPUTERNAME'] ?? runtime['HOSTNAME'] ?? '',
  })

interface GoogleAnalyticsInitProps {
  user: AnalyticUser | null
  session: { user_id: string; namespace: string } | null
}

/** The page's one analytics connection. It stands inside the router and sees every page and every press. */
export function GoogleAnalyticsInit({ user, session }: GoogleAnalyticsInitProps) {
  const appVars = useAppVars()
  const [client] = useState(() => makeClient(appVars))
  // After a forced sign-out the old record stays until the next member's has been fetched.
  const member = user?.userId === session?.user_id ? user : null
  return <GoogleAnalyticsImpl user={member} namespace={session?.namespace ?? null} googleAnalytic={client} />
}
