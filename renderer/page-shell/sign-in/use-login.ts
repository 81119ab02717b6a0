import { useEffect, useEffectEvent, useRef, useState } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import type { FetchErrors } from '../../../shared/request/failures.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { nimbrelProtocolModuleProxy } from '../../foundation/proxies/proxies.ts'
import { useAppState } from '../../foundation/state/state.ts'
import { addAutomationInput, showToAutomation } from './automation-input.ts'
import { signInWithCode } from './exchange-code.ts'
import type { ProvenCode } from './exchange-code.ts'
import { LoginHelper } from './login-request.ts'
import type { CodeChallenge } from './login-request.ts'

export type LoginState =
  | { phase: 'idle' }
  /** The member is signing in in the browser. */
  | { phase: 'acquiringCode' }
  | { phase: 'acquiringToken' }
  | { phase: 'failed'; error: FetchErrors; repeat(): void }
  | { phase: 'signedIn' }

/** Opens the studio's sign-in page and waits for the link back. `protocol` is the scheme of the hub's links. */
export function useLogin(protocol: string): [state: LoginState, start: () => void] {
  const { clientCredentials, currentWindow } = useAppState()
  const isAutomated = useAppVars().vars.DIRECTIVE_E2E_AUTOMATION_TEST
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const [state, setState] = useState<LoginState>({ phase: 'idle' })
  /** The newest request. Replies to earlier ones, and second replies, are ignored. */
  const awaited = useRef<CodeChallenge | null>(null)

  async function start(): Promise<void> {
    const codeChallenge = await LoginHelper.generateCodeChallenge('S256')
    awaited.current = codeChallenge
    setState({ phase: 'acquiringCode' })
    const loginUrl = LoginHelper.getLoginUrl(clientCredentials, codeChallenge).href
    if (isAutomated) showToAutomation(loginUrl)
    else window.open(loginUrl)
  }

  async function acquireToken(code: ProvenCode): Promise<void> {
    setState({ phase: 'acquiringToken' })
    const result = await signInWithCode(apiAsyncParam.getForUnauthorized(), code)
    setState(
      isLeft(result)
        ? { phase: 'failed', error: result.left, repeat: () => void acquireToken(code) }
        : { phase: 'signedIn' },
    )
  }

  const receive = useEffectEvent((link: string) => {
    if (!awaited.current) return
    const { codeVerifier } = awaited.current
    const code = LoginHelper.matchAuthorizationCodeURL(link, protocol, awaited.current, clientCredentials)
    if (!code) return
    awaited.current = null
    void currentWindow.focus()
    void acquireToken({ ...code, codeVerifier })
  })
  useEffect(() => nimbrelProtocolModuleProxy.onCall((link) => receive(link)), [])
  useEffect(() => (isAutomated ? addAutomationInput((link) => receive(link)) : undefined), [isAutomated])

  return [state, () => void start()]
}
