/** Sends support what the hub knows of a failure. */
import type { User } from '../../../shared/api/users/records.ts'
import type { AppVars } from '../../../shared/frame/app-vars.ts'
import type { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { downloadManagerProxy } from '../../foundation/proxies/proxies.ts'
import { sendInstallationDiagnostic } from '../../page-shell/data/diagnostics.ts'

/** For whom the engine works. */
export interface EngineMember {
  user: User
  namespace: string
  apiAsyncParam: APIAsyncParam
  appVars: AppVars
}

export interface Diagnostic {
  /** The bundle's name begins with this. */
  outputName: string
  controlId?: string
  additionalData?: string
  withSmartBuildLog?: boolean
  /** True when it is left out. */
  withTracert?: boolean
  description?: string
}

/** Ends when the backend has the bundle. */
export async function sendDiagnostic(
  { user, namespace, apiAsyncParam, appVars: { vars } }: EngineMember,
  { description, ...content }: Diagnostic,
): Promise<void> {
  const filePath = await downloadManagerProxy.zipAppData(content)
  if (!filePath) return
  await sendInstallationDiagnostic({
    apiAsyncParam,
    namespace,
    user,
    appVersion: vars.APP_VERSION,
    productName: vars.PRODUCT_NAME,
    zipLogFile: { fileName: filePath.split(/[\\/]/).at(-1)!, filePath },
    description,
  })
}
