import { left } from '../../../../shared/core/result.ts'
import { APIAsyncParam } from '../../../../shared/request/api-param.ts'
import { MissingSessionError } from '../../../../shared/request/failures.ts'
import type { BackendCall, Caller } from '../../../foundation/backend/backend.ts'
import { isAdminUser } from '../../../foundation/roles/roles.ts'

/**
 * For services that have separate paths for administrators. The session's roles decide, whichever namespace the call
 * is about.
 */
export const byRole =
  <Argument extends Caller, T>(
    asAdmin: BackendCall<Argument, T>,
    asMember: BackendCall<Argument, T>,
  ): BackendCall<Argument, T> =>
  async (argument) => {
    const session = await APIAsyncParam.toSession(argument.apiAsyncParam)
    if (!session) return left(MissingSessionError.make(null))
    return isAdminUser(session.roles) ? asAdmin(argument) : asMember(argument)
  }
