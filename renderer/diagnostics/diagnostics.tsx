/**
 * Creates a diagnostic record on the maker's server for each session. Support uses the record's id to find this
 * machine's diagnostic log. A new record begins whenever the session changes.
 */
import { useEffect, useEffectEvent } from 'react'
import type { ReactNode } from 'react'

import { isLeft } from '../../shared/core/result.ts'
import { useAPIAsyncParamContextNonAborting } from '../foundation/bridge/api-async-param.tsx'
import { useAppVars } from '../foundation/bridge/app-vars.ts'
import { reportTo } from '../foundation/logging/page-logger.ts'
import { diagnosticLogProxy } from '../foundation/proxies/proxies.ts'
import { useAppState } from '../foundation/state/state.ts'
import {
  postNewDiagnosticWithRetry,
  postPassiveDiagnosticWithRetry,
} from '../page-shell/data/calls/support.ts'
import { describeSource } from '../page-shell/data/diagnostics.ts'

/**
 * Stores the member and studio of the current record, so that a page that reloads continues it. The main process keeps
 * the record's id.
 */
const OWNER_KEY = 'diagnostic-session-owner'

interface Owner {
  namespace: string
  user_id: string
  access_token: string
}

const nameOf = ({ namespace, user_id: userId }: Owner) => `${namespace}/${userId}`
/** Names the studio too, because a member keeps their token when they switch studios. */
const keyOf = (session: Owner) => `${nameOf(session)} ${session.access_token}`

/** Kept outside the component, which may be mounted again during a session. */
let begunSession: string | null = null

export function DiagnosticManagementProvider({ children }: { children: ReactNode }) {
  const { session, user } = useAppState().app
  const { vars } = useAppVars()
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()

  const startDiagnosticSession = useEffectEvent(async (session: Owner) => {
    const place = { apiAsyncParam, namespace: session.namespace }
    const member = { userId: session.user_id, emailAddress: user?.emailAddress ?? '' }
    const diagnostic = describeSource({
      sourceName: 'NimbrelHub',
      appVersion: vars.APP_VERSION,
      user: member,
    })
    const created = await postNewDiagnosticWithRetry({ ...place, diagnostic })
    // The next session may have begun in the meantime. From then on, the log belongs to that session.
    if (isLeft(created) || keyOf(session) !== begunSession) return
    const dsid = created.right.id
    await diagnosticLogProxy.initiateLog(dsid)
    sessionStorage.setItem(OWNER_KEY, nameOf(session))
    await diagnosticLogProxy.writeLog(`Logged in as ${session.user_id} with dsid ${dsid}`)
    const passiveDiagnostic = await diagnosticLogProxy.getPassiveDiagnostic()
    await postPassiveDiagnosticWithRetry({ ...place, dsid, passiveDiagnostic })
  })

  const current = session && keyOf(session)
  const startUnlessGoing = useEffectEvent(async () => {
    if (!session || current === begunSession) return
    const isFirst = begunSession === null
    begunSession = current
    const isOwn = sessionStorage.getItem(OWNER_KEY) === nameOf(session)
    const isGoing = isFirst && isOwn && (await diagnosticLogProxy.getCurrentDSID()) !== null
    if (!isGoing) await startDiagnosticSession(session)
  })
  useEffect(() => {
    startUnlessGoing().catch(reportTo('[diagnostics] / begin'))
  }, [current])
  return children
}
