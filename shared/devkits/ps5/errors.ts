import { anything } from '../../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../../core/errors.ts'
import { makeFindPkgErrors } from '../playstation/find-pkg-errors.ts'
import { makeLaunchExits } from '../playstation/launcher.ts'

/** The data is the reason why the tool didn't start, or its result: `{ exitCode, stdout, stderr }`. */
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

// These are returned only if the tool didn't start. Three of the names really end in "Codec". The page relies on them.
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

/** The data is the reason why the tool didn't start, or its exit code and output: `{ code, prosperoLog }`. */
export const PS5InstallUnknownError = makeSerializableErrorCodec('PS5InstallUnknownError', anything)

export const PS5LaunchExits = makeLaunchExits('PS5')
