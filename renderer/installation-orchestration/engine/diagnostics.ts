import type { User } from '../../../shared/api/users/records.ts'
import type { AppVars } from '../../../shared/frame/app-vars.ts'
import type { APIAsyncParam } from '../../../shared/request/api-param.ts'
import type { DiagnosticRequest } from '../../page-shell/data/diagnostics.ts'

/** The member for whom the engine works. */
export interface EngineMember {
  user: User
  namespace: string
  apiAsyncParam: APIAsyncParam
  appVars: AppVars
}

/** What the engine sends to support: a new bundle of logs, or an existing zipped log. */
export type EngineDiagnostic = DiagnosticRequest & ({ outputName: string } | { zipLogPath: string })
