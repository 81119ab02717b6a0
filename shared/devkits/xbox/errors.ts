import { anything, list, text } from '../../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../../core/errors.ts'

/** Its data is why the tool did not start, or what it wrote that makes no sense. */
const toolError = <const Sign extends string>(sign: Sign) => makeSerializableErrorCodec(sign, anything)
const plainError = <const Sign extends string>(sign: Sign) => makeSerializableErrorCodec(sign, noData)

export const XBAppListUnknownError = toolError('XBAppListUnknownError')
export const XBAppTerminateUnknownError = toolError('XBAppTerminateUnknownError')

export const XBAppQueryFindManifestError = plainError('XBAppQueryFindManifestError')
/** The build folder has none, or the devkit holds nothing of that name. */
export const XBAppQueryMissingManifestError = plainError('XBAppQueryMissingManifestError')
export const XBAppQueryAmbigousManifestError = plainError('XBAppQueryAmbigousManifestError')
export const XBAppQueryUnknownError = plainError('XBAppQueryUnknownError')

export const XBConnectGetDefaultUnknownError = toolError('XBConnectGetDefaultUnknownError')
export const XBConnectSetDefaultUnknownError = plainError('XBConnectSetDefaultUnknownError')
export const XBConnectDefaultUnreachable = plainError('XBConnectDefaultUnreachable')
export const XBConnectDefaultUnknownError = toolError('XBConnectDefaultUnknownError')
export const XBConnectQueryUnreachable = plainError('XBConnectQueryUnreachable')
export const XBConnectQueryUnknownError = toolError('XBConnectQueryUnknownError')

export const XBDiagInfoUnreachable = plainError('XBDiagInfoUnreachable')
export const XBDiagInfoUnknownError = toolError('XBDiagInfoUnknownError')

export const XboxInstallRunnerXVCNotFoundError = plainError('XboxInstallRunnerXVCNotFoundError')
/** Its data are the names of the packages. */
export const XboxInstallRunnerXVCAmbiguous = makeSerializableErrorCodec(
  'XboxInstallRunnerXVCAmbiguous',
  list(text),
)
/** Its data is why the tool did not start, or why the build folder could not be read. */
export const XboxInstallUnknownError = toolError('XboxInstallUnknownError')
/** A line of the install tool that means nothing to the hub. The install goes on. */
export const XBAppInstallUnknownError = makeSerializableErrorCodec('XBAppInstallUnknownError', text)
