/**
 * Each time on the hub has a record at its maker, by whose id support finds the notes of this machine. It begins with
 * the member's session, and anew whenever that changes.
 */
import { useEffect, useEffectEvent } from 'react'
import type { ReactNode } from 'react'

import { isLeft } from '../../shared/core/result.ts'
import { useAPIAsyncParamContextNonAborting } from '../foundation/bridge/api-async-param.tsx'
import { useAppVars } from '../foundation/bridge/app-vars.ts'
import { diagnosticLogProxy } from '../foundation/proxies/proxies.ts'
import { useAppState } from '../foundation/state/state.ts'
import {
  postNewDiagnosticWithRetry,
  postPassiveDiagnosticWithRetry,
} from '../page-shell/data/calls/support.ts'
import { describeSource } from '../page-shell/data/diagnostics.ts'

/** Whose the current record is. The main process keeps its id also when the page is loaded again. */
const OWNER_KEY = 'diagnostic-session-owner'

/** The frame around the page may be drawn anew while the session goes on. */
let begunToken: string | null = null

export function DiagnosticManagementProvider({ children }: { children: ReactNode }) {
  const { session, user } = useAppState().app
  const { vars } = useAppVars()
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()

  const startDiagnosticSession = useEffectEvent(async (session: { namespace: string; user_id: string }) => {
    const place = { apiAsyncParam, namespace: session.namespace }
    const member = { userId: session.user_id, emailAddress: user?.emailAddress ?? '' }
    const diagnostic = describeSource({
      sourceName: 'NimbrelHub',
      appVersion: vars.APP_VERSION,
      user: member,
    })
    const created = await postNewDiagnosticWithRetry({ ...place, diagnostic })
    if (isLeft(created)) return
    const dsid = created.right.id
    await diagnosticLogProxy.initiateLog(dsid)
    sessionStorage.setItem(OWNER_KEY, session.user_id)
    await diagnosticLogProxy.writeLog(`Logged in as ${session.user_id} with dsid ${dsid}`)
    const passiveDiagnostic = await diagnosticLogProxy.getPassiveDiagnostic()
    await postPassiveDiagnosticWithRetry({ ...place, dsid, passiveDiagnostic })
  })

  const startUnlessGoing = useEffectEvent(async () => {
    if (!session || session.access_token === begunToken) return
    const isFirst = begunToken === null
    begunToken = session.access_token
    const isOwn = sessionStorage.getItem(OWNER_KEY) === session.user_id
    const isGoing = isFirst && isOwn && (await diagnosticLogProxy.getCurrentDSID()) !== null
    if (!isGoing) await startDiagnosticSession(session)
  })
  const token = session?.access_token
  useEffect(() => {
    startUnlessGoing().catch(console.error)
  }, [token])
  return children
}
