import { left } from '../../../../shared/core/result.ts'
import { APIAsyncParam } from '../../../../shared/request/api-param.ts'
import { MissingSessionError } from '../../../../shared/request/failures.ts'
import type { BackendCall, Caller } from '../../../foundation/backend/backend.ts'
import { isAdminUser } from '../../../foundation/roles/roles.ts'

/**
 * Some services have a path of its own for administrators. Who is one is told by the roles of the session, whatever
 * namespace the call names.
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
