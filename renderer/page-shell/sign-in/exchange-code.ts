import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { APIParamUnauthorized } from '../../../shared/request/api-param.ts'
import { FetchErrorDecode, loggableFailure } from '../../../shared/request/failures.ts'
import type { FetchErrors } from '../../../shared/request/failures.ts'
import { withStandardizedRetry } from '../../../shared/request/request-retry.ts'
import { SessionHelper } from '../../../shared/session/session.ts'
import { requestTokenFromAuthorization } from '../../../shared/session/token-client.ts'
import { analyticEvent } from '../../foundation/analytics/analytics.ts'
import { networkErrorLogger } from '../../foundation/logging/page-logger.ts'
import { AppStateSessionHelper } from '../../foundation/state/state.ts'
import type { AuthorizationCode } from './login-request.ts'

/** The code, with the proof that this hub has requested it. */
export interface ProvenCode extends AuthorizationCode {
  codeVerifier: string
}

async function requestSession(apiParam: APIParamUnauthorized, { clientId, code, codeVerifier }: ProvenCode) {
  const reply = await withStandardizedRetry(() =>
    requestTokenFromAuthorization({ apiParam, clientId, authorizationCode: code, codeVerifier }),
  )
  if (isLeft(reply)) return reply
  const session = SessionHelper.intoDestructured({ ...reply.right, client_id: clientId })
  return session ? right(session) : left(FetchErrorDecode.make({ detail: '' }))
}

/** Exchanges the code for tokens and passes them to the main process, which then announces the session to the page. */
export async function signInWithCode(
  apiParam: APIParamUnauthorized,
  code: ProvenCode,
): Promise<Result<FetchErrors, true>> {
  const session = await requestSession(apiParam, code)
  if (isLeft(session)) {
    networkErrorLogger({ step: 'ACQUIRING_TOKEN', error: loggableFailure(session.left) })
    return session
  }
  await AppStateSessionHelper.setSession(session.right)
  analyticEvent.onUserLoggedIn()
  return right(true)
}
