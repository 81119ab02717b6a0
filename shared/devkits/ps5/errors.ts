import { anything } from '../../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../../core/errors.ts'
import { makeFindPkgErrors } from '../playstation/find-pkg-errors.ts'
import { makeLaunchExits } from '../playstation/launcher.ts'

/** Its data is why the tool did not start, or how it has ended: `{ exitCode, stdout, stderr }`. */
const toolError = <const Sign extends string>(sign: Sign) => makeSerializableErrorCodec(sign, anything)

export const ProsperoCtrlTargetAddUnknownError = toolError('ProsperoCtrlTargetAddUnknownError')
export const ProsperoCtrlTargetDeleteUnknownError = toolError('ProsperoCtrlTargetDeleteUnknownError')
export const ProsperoCtrlTargetSetDefaultUnknownError = toolError('ProsperoCtrlTargetSetDefaultUnknownError')
export const ProsperoCtrlTargetListUnknownError = toolError('ProsperoCtrlTargetListUnknownError')
export const ProsperoCtrlTargetInfoUnknownError = toolError('ProsperoCtrlTargetInfoUnknownError')
export const ProsperoCtrlTargetDisconnectUnknownError = toolError('ProsperoCtrlTargetDisconnectUnknownError')
export const ProsperoCtrlApplicationListUnknownError = toolError('ProsperoCtrlApplicationListUnknownError')
export const ProsperoCtrlPackageListUnknownError = toolError('ProsperoCtrlPackageListUnknownError')
export const ProsperoPubCmdImageInfoUnknownError = toolError('ProsperoPubCmdImageInfoUnknownError')

// These come only when the tool did not start. Pages know three of them by names that end like a codec's.
export const ProsperoCtrlApplicationKillUnknownError = toolError(
  'ProsperoCtrlApplicationKillUnknownErrorsCodec',
)
export const ProsperoCtrlPowerOnUnknownError = makeSerializableErrorCodec(
  'ProsperoCtrlPowerOnUnknownErrorsCodec',
  noData,
)
export const ProsperoCtrlPowerOffUnknownError = makeSerializableErrorCodec(
  'ProsperoCtrlPowerOffUnknownErrorsCodec',
  noData,
)
export const ProsperoCtrlTargetFindUnknownError = makeSerializableErrorCodec(
  'ProsperoCtrlTargetFindUnknownError',
  noData,
)

export const PS5FindPkgErrors = makeFindPkgErrors('PS5')

/** Its data is why the tool did not start, or its exit code and what it wrote: `{ code, prosperoLog }`. */
export const PS5InstallUnknownError = makeSerializableErrorCodec('PS5InstallUnknownError', anything)

export const PS5LaunchExits = makeLaunchExits('PS5')
