import { useCallback, useRef, useState } from 'react'

import { requestLoginToVantor } from '../../../shared/api/vantor/operations.ts'
import { VantorIntegrationModelHelper } from '../../../shared/api/vantor/records.ts'
import type { LoginGameResponse } from '../../../shared/api/vantor/records.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { once } from '../../foundation/backend/backend.ts'
import type { GameKey } from '../../foundation/backend/backend.ts'
import { useAPIAsyncParamContext } from '../../foundation/bridge/api-async-param.tsx'
import { t } from '../../texts/texts.ts'
import type { Account } from './accounts.ts'

/** Null if another dialog has checked the account, since its reply is not available here. */
export type LoginResult = Result<ExtendedFetchErrors, LoginGameResponse | null>
export type LoginAttempt = { phase: 'running' } | { phase: 'done'; result: LoginResult }

/** "unclear" if the login failed for a reason other than the account, such as a lost connection. */
export type LoginVerdict = 'valid' | 'invalid' | 'unclear'

export function judgeLogin(result: LoginResult): LoginVerdict {
  if (!isLeft(result)) return 'valid'
  const { left: failure } = result
  const isRefused =
    ExtendedFetchErrorsHelper.isHTTPError(failure) &&
    failure.load.data.code >= 400 &&
    failure.load.data.code < 500
  return isRefused ? 'invalid' : 'unclear'
}

const { Errors, matchJSONString } = VantorIntegrationModelHelper

/** Whether the response names one of these errors of the platform. */
export const isRefusedFor = (failure: ExtendedFetchErrors, ...reasons: (keyof typeof Errors)[]): boolean =>
  ExtendedFetchErrorsHelper.isHTTPError(failure) &&
  reasons.some((reason) => matchJSONString(failure.load.data.detail ?? '', Errors[reason]))

/** Empty for a successful login. */
export function explainLogin(result: LoginResult): string {
  if (!isLeft(result)) return ''
  const { left: failure } = result
  if (isRefusedFor(failure, 'ClientErrorInvalidUsernameOrPassword'))
    return t('GameInstallation.CustomPlayDialog.CommonTexts.invalidEmailOrPassword')
  if (isRefusedFor(failure, 'ClientErrorInvalidClientCreds', 'ClientErrorCannotAuthorize'))
    return t('GameInstallation.CustomPlayDialog.CommonTexts.invalidClientConfig')
  if (failure.load.sign === 'FetchErrorNetwork')
    return t('GameInstallation.CustomPlayDialog.CommonTexts.unableToConnectToServer')
  if (judgeLogin(result) === 'unclear')
    return t('GameInstallation.CustomPlayDialog.CommonTexts.receiveInvalidData')
  return t('GameInstallation.CustomPlayDialog.CommonTexts.invalidUnknownError')
}

/**
 * The platform answers a wrong password with 401, like an expired token. It must not be retried, because too many
 * wrong passwords may lock the account.
 */
const isWrongPassword = (failure: ExtendedFetchErrors): boolean =>
  isRefusedFor(failure, 'ClientErrorInvalidUsernameOrPassword')

const logIn = once(requestLoginToVantor, { isFinal: isWrongPassword })

export type Logins = ReturnType<typeof useLogins>

/** The last login of each account. Kept while the dialog is open. */
export function useLogins({ namespace, gameId }: GameKey) {
  const apiAsyncParam = useAPIAsyncParamContext()
  const [known, setKnown] = useState<ReadonlyMap<string, LoginAttempt>>(new Map())
  const running = useRef(new Set<string>())
  const put = (email: string, login: LoginAttempt) => setKnown((before) => new Map(before).set(email, login))

  const login = useCallback(
    async ({ email, password }: Pick<Account, 'email' | 'password'>): Promise<LoginResult | null> => {
      if (running.current.has(email)) return null
      running.current.add(email)
      put(email, { phase: 'running' })
      const asked = { apiAsyncParam, namespace, gameId, username: email, password }
      const result = await logIn(asked)
      running.current.delete(email)
      put(email, { phase: 'done', result })
      return result
    },
    [apiAsyncParam, namespace, gameId],
  )

  return {
    of: (email: string): LoginAttempt | undefined => known.get(email),
    /** Resolves with null if a login with this account is already in progress. */
    login,
    /** For an account whose login has just worked in another dialog. */
    markAsValidLocally: (email: string) => put(email, { phase: 'done', result: right(null) }),
    forget: (email: string) => setKnown((before) => new Map([...before].filter(([of]) => of !== email))),
  }
}
