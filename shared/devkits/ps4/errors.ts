import { anything } from '../../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../../core/errors.ts'
import { makeFindPkgErrors } from '../playstation/find-pkg-errors.ts'
import { makeLaunchExits } from '../playstation/launcher.ts'

/** The data is the reason why the tool didn't start, or its result: `{ exitCode, stdout, stderr }`. */
const toolError = <const Sign extends string>(sign: Sign) => makeSerializableErrorCodec(sign, anything)

export const OrbisCtrlTargetAddUnknownError = toolError('OrbisCtrlTargetAddUnknownError')
export const OrbisCtrlTargetDeleteUnknownError = toolError('OrbisCtrlTargetDeleteUnknownError')
export const OrbisCtrlTargetSetDefaultUnknownError = toolError('OrbisCtrlTargetSetDefaultUnknownError')
export const OrbisCtrlTargetListUnknownError = toolError('OrbisCtrlTargetListUnknownError')
export const OrbisCtrlTargetInfoUnknownError = toolError('OrbisCtrlTargetInfoUnknownError')
export const OrbisCtrlGetAppListUnknownError = toolError('OrbisCtrlGetAppListUnknownError')
export const OrbisCtrlPackageListUnknownError = toolError('OrbisCtrlPackageListUnknownError')
export const OrbisCtrlPkillUnknownError = makeSerializableErrorCodec('OrbisCtrlPkillUnknownError', noData)
export const OrbisPubCmdImageInfoUnknownError = toolError('OrbisPubCmdImageInfoUnknownError')

export const PS4FindPkgErrors = makeFindPkgErrors('PS4')

/** The data is the reason why the tool didn't start, or its exit code: `{ code }`. */
export const PS4InstallUnknownError = makeSerializableErrorCodec('PS4InstallUnknownError', anything)

export const PS4LaunchExits = makeLaunchExits('PS4')
