/**
 * Each time on the hub has a record at its maker, by whose id support finds the notes of this machine. It begins with
 * the member's session, and again whenever that changes.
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

/** Whose the current record is, and in which studio. The main process keeps its id also when the page is loaded again. */
const OWNER_KEY = 'diagnostic-session-owner'

interface Owner {
  namespace: string
  user_id: string
  access_token: string
}

const nameOf = ({ namespace, user_id: userId }: Owner) => `${namespace}/${userId}`
/** In another studio the member keeps their tokens. */
const keyOf = (session: Owner) => `${nameOf(session)} ${session.access_token}`

/** The frame around the page may be drawn again while the session goes on. */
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
    // The next session may have begun meanwhile: what this machine notes from now on belongs to that one.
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
