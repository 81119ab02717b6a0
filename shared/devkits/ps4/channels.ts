import { channelTable, endpoint, named } from '../../bridge/channels.ts'
import { boolean, list, nothing, optionalOrNull, record, text, trusted } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import type { Result } from '../../core/result.ts'
import { DevkitAddressCodec, installerChannels } from '../installer.ts'
import type { FindPkgError } from '../playstation/find-pkg-errors.ts'
import { launcherChannels } from '../playstation/launcher.ts'
import type { ToolResult } from '../playstation/records.ts'
import { toolAnswer } from '../tool-answer.ts'
import { PS4InstallCommandCodec } from './records.ts'
import type { PS4Device, PS4DeviceInfo, PS4Package, PS4PackageRunning } from './records.ts'

const root = '/module/gameConsoleManager/ps4/bridge'

/** Which of the tools were found. Used when some are missing. */
export const OrbisCheckErrorCodec = record({
  orbisSDK: boolean,
  orbisCtrl: boolean,
  orbisRun: boolean,
  orbisPub: boolean,
})
export type OrbisCheckError = TypeOf<typeof OrbisCheckErrorCodec>

/** Why the tool didn't start, or its result if it failed. */
type RunFailure = { message: string } | ToolResult
const runAnswer = trusted<Result<RunFailure, ToolResult> | null>()

/** Without the tools, all requests except those of `sdk` return null. */
export const channels = {
  sdk: channelTable(
    { root, requests: '' },
    {
      /**
       * Checked only once, when the hub starts. Returns the SDK's folder. `Left(null)` means that no folder is known.
       */
      checkOrbis: endpoint(nothing, trusted<Result<OrbisCheckError | null, string>>()),
      findPkgFilePathsinAppDir: named(
        'orbis-ctrl/bridge/findPkgInDir',
        endpoint(text, trusted<Result<FindPkgError<'PS4'>, string>>()),
      ),
    },
  ),
  orbisCtrl: channelTable(
    { root: `${root}/orbis-ctrl`, requests: '' },
    {
      list: endpoint(nothing, toolAnswer<'OrbisCtrlTargetListUnknownError', PS4Device[]>()),
      info: endpoint(nothing, toolAnswer<'OrbisCtrlTargetInfoUnknownError', PS4DeviceInfo[]>()),
      /** Lists the running applications on the default devkit. */
      getAppList: endpoint(nothing, toolAnswer<'OrbisCtrlGetAppListUnknownError', PS4PackageRunning[]>()),
      add: endpoint(list(DevkitAddressCodec), toolAnswer<'OrbisCtrlTargetAddUnknownError'>()),
      delete: endpoint(list(DevkitAddressCodec), toolAnswer<'OrbisCtrlTargetDeleteUnknownError'>()),
      setDefault: named(
        'set-default',
        endpoint(DevkitAddressCodec, toolAnswer<'OrbisCtrlTargetSetDefaultUnknownError'>()),
      ),
      on: endpoint(DevkitAddressCodec, runAnswer),
      connect: endpoint(DevkitAddressCodec, runAnswer),
      forceDisconnect: endpoint(DevkitAddressCodec, runAnswer),
      pkgList: named(
        'pkg-list',
        endpoint(
          record({ target: optionalOrNull(DevkitAddressCodec) }),
          toolAnswer<'OrbisCtrlPackageListUnknownError', PS4Package[]>(),
        ),
      ),
      /** Ends a running application. Takes its process id. */
      pkill: endpoint(text, toolAnswer<'OrbisCtrlPkillUnknownError'>()),
    },
  ),
  orbisPubCmd: channelTable(
    { root: `${root}/orbis-pub-cmd`, requests: '' },
    { imageInfo: endpoint(text, toolAnswer<'OrbisPubCmdImageInfoUnknownError', PS4Package>()) },
  ),
  installer: installerChannels(`${root}/installer`, PS4InstallCommandCodec),
  launcher: launcherChannels(`${root}/launcher`),
}
