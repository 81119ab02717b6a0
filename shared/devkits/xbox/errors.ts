import { anything, list, text } from '../../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../../core/errors.ts'

/** The data is the reason why the tool didn't start, or its unexpected output. */
const toolError = <const Sign extends string>(sign: Sign) => makeSerializableErrorCodec(sign, anything)
const plainError = <const Sign extends string>(sign: Sign) => makeSerializableErrorCodec(sign, noData)

export const XBAppListUnknownError = toolError('XBAppListUnknownError')
export const XBAppTerminateUnknownError = toolError('XBAppTerminateUnknownError')

export const XBAppQueryFindManifestError = plainError('XBAppQueryFindManifestError')
/** There is no manifest in the build folder, or no such package on the devkit. */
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
/** The data is the list of package names. */
export const XboxInstallRunnerXVCAmbiguous = makeSerializableErrorCodec(
  'XboxInstallRunnerXVCAmbiguous',
  list(text),
)
/** The data is the reason why the tool didn't start or why the build folder can't be read. */
export const XboxInstallUnknownError = toolError('XboxInstallUnknownError')
/** The install tool printed a line that the hub doesn't know. The install continues. */
export const XBAppInstallUnknownError = makeSerializableErrorCodec('XBAppInstallUnknownError', text)
