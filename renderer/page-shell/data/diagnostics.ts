/** Sends support bundles for the member. */
import { useCallback } from 'react'

import type { Diagnostic } from '../../../shared/api/diagnostics/records.ts'
import type { User } from '../../../shared/api/users/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { AppVars } from '../../../shared/frame/app-vars.ts'
import { useAPIAsyncParamContext } from '../../foundation/bridge/api-async-param.tsx'
import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import type { OfNamespace } from '../../foundation/backend/backend.ts'
import { downloadManagerProxy, supportBundleProxy } from '../../foundation/proxies/proxies.ts'
import { CurrentNamespace, CurrentUser } from '../../foundation/state/state.ts'
import {
  postCommitDiagnosticWithRetry,
  postFilesDiagnosticWithRetry,
  postNewDiagnosticWithRetry,
} from './calls/support.ts'

export interface InstallationDiagnostic extends OfNamespace {
  user: Pick<User, 'emailAddress' | 'userId'>
  appVersion: string
  productName: string
  zipLogFile: { fileName: string; filePath: string }
  /** The text that the member has entered. */
  description?: string | undefined
}

function orThrow<T>(result: Result<unknown, T>): T {
  // Callers recognise failures by their record, so this is thrown instead of an `Error`.
  // oxlint-disable-next-line typescript/only-throw-error
  if (isLeft(result)) throw result.left
  return result.right
}

interface Source {
  sourceName: string
  appVersion: string
  user: Pick<User, 'emailAddress' | 'userId'>
  description?: string | undefined
}

/** Describes who sends the report, and from which version of the hub. */
export const describeSource = ({ sourceName, appVersion, user, description = '' }: Source): Diagnostic => ({
  cli_version: '',
  hub_version: appVersion,
  web_version: '',
  sdk_version: '',
  source_name: sourceName,
  user_id: user.userId,
  email: user.emailAddress ?? '',
  description,
})

/**
 * Returns the backend's reply, or false when the backend refuses the file. Other failures reject. The bundle stays on
 * disk unless the backend has received all of it.
 */
export async function sendInstallationDiagnostic(diagnostic: InstallationDiagnostic): Promise<unknown> {
  const { apiAsyncParam, namespace, user, zipLogFile } = diagnostic
  const place = { apiAsyncParam, namespace }
  const session = await postNewDiagnosticWithRetry({
    ...place,
    diagnostic: describeSource({
      sourceName: diagnostic.productName,
      appVersion: diagnostic.appVersion,
      user,
      description: diagnostic.description,
    }),
  })
  const { id: dsid } = orThrow(session)
  const files = { files: [{ filename: zipLogFile.fileName }] }
  const announced = await postFilesDiagnosticWithRetry({ ...place, dsid, files })
  if (isLeft(announced)) return false

  const uploadUrls = announced.right.files.map(({ upload_url }) => upload_url)
  orThrow(await supportBundleProxy.upload({ file: zipLogFile.filePath, uploadUrls }))
  const reply = orThrow(await postCommitDiagnosticWithRetry({ ...place, dsid, files }))
  await supportBundleProxy.remove(zipLogFile.filePath)
  return reply
}

export interface DiagnosticRequest {
  /** The path of an existing bundle. */
  zipLogPath?: string
  /** Creates a new bundle, whose name begins with this. */
  outputName?: string
  /** Includes the information about this build. */
  controlId?: string
  additionalData?: string
  description?: string
  withSmartBuildLog?: boolean
  /** True by default. */
  withTracert?: boolean
}

interface Sender extends OfNamespace {
  user: Pick<User, 'emailAddress' | 'userId'>
  appVars: Pick<AppVars, 'vars'>
}

/** Resolves once the backend has received the bundle. */
export async function sendDiagnostic(
  sender: Sender | null,
  { zipLogPath, outputName, description, ...content }: DiagnosticRequest,
): Promise<void> {
  const filePath = outputName ? await downloadManagerProxy.zipAppData({ outputName, ...content }) : zipLogPath
  if (!filePath || !sender) return
  const {
    appVars: { vars },
    ...caller
  } = sender
  await sendInstallationDiagnostic({
    ...caller,
    appVersion: vars.APP_VERSION,
    productName: vars.PRODUCT_NAME,
    zipLogFile: { fileName: filePath.split(/[\\/]/).at(-1)!, filePath },
    description,
  })
}

/** Sends nothing when nobody is signed in. The bundle then stays on disk. */
export function useDiagnostic() {
  const apiAsyncParam = useAPIAsyncParamContext()
  const appVars = useAppVars()
  const user = CurrentUser.useBorrowFromContext()
  const namespace = CurrentNamespace.useBorrowFromContext()

  const send = useCallback(
    (diagnostic: DiagnosticRequest): Promise<void> =>
      sendDiagnostic(user && namespace ? { apiAsyncParam, namespace, user, appVars } : null, diagnostic),
    [apiAsyncParam, namespace, user, appVars],
  )
  return { sendDiagnostic: send }
}
