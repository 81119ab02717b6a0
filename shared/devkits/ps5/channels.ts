import { channelTable, endpoint, named, publication } from '../../bridge/channels.ts'
import {
  boolean,
  list,
  nameOf,
  nothing,
  nullable,
  number,
  optionalOrNull,
  record,
  text,
  trusted,
} from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import type { Result } from '../../core/result.ts'
import { DevkitAddressCodec, installerChannels } from '../installer.ts'
import type { InstallProgress } from '../installer.ts'
import type { FindPkgError } from '../playstation/find-pkg-errors.ts'
import { launcherChannels } from '../playstation/launcher.ts'
import { toolAnswer } from '../tool-answer.ts'
import { PS5InstallerDeployStatus, PS5InstallerDeviceCodec } from './deploys.ts'
import { PS5InstallCommandCodec } from './records.ts'
import type { PS5Device, PS5DeviceInfo, PS5InstallCommand, PS5Package, PS5RunningPackage } from './records.ts'

const root = '/module/gameConsoleManager/ps5/bridge'
const ctrlRoot = `${root}/prospero-ctrl`

/** Which of the tools were found. Used when some are missing. */
export const ProsperoCheckErrorCodec = record({
  prosperoSDK: boolean,
  prosperoCtrl: boolean,
  prosperoRun: boolean,
  prosperoPub: boolean,
})
export type ProsperoCheckError = TypeOf<typeof ProsperoCheckErrorCodec>

/** Without `target`, the default devkit is used. */
const someTarget = record({ target: optionalOrNull(DevkitAddressCodec) })

/** Without the tools, all requests except those of `sdk` return null. */
export const channels = {
  sdk: channelTable(
    { root, requests: '' },
    {
      /**
       * Checked only once, when the hub starts. Returns the SDK's folder. `Left(null)` means that no folder is known.
       */
      checkProspero: endpoint(nothing, trusted<Result<ProsperoCheckError | null, string>>()),
      findPkgFilePathsinAppDir: named(
        'prospero-ctrl/bridge/findPkgInDir',
        endpoint(text, trusted<Result<FindPkgError<'PS5'>, string>>()),
      ),
    },
  ),
  application: channelTable(
    { root: `${ctrlRoot}/application`, requests: '' },
    {
      list: endpoint(
        someTarget,
        toolAnswer<'ProsperoCtrlApplicationListUnknownError', PS5RunningPackage[]>(),
      ),
      /** `application` is a process id or a title id. */
      kill: endpoint(
        record({ application: text, target: optionalOrNull(DevkitAddressCodec) }),
        toolAnswer<'ProsperoCtrlApplicationKillUnknownErrorsCodec'>(),
      ),
    },
  ),
  target: channelTable(
    { root: ctrlRoot, requests: 'target' },
    {
      list: endpoint(nothing, toolAnswer<'ProsperoCtrlTargetListUnknownError', PS5Device[]>()),
      info: endpoint(DevkitAddressCodec, toolAnswer<'ProsperoCtrlTargetInfoUnknownError', PS5DeviceInfo[]>()),
      add: endpoint(list(DevkitAddressCodec), toolAnswer<'ProsperoCtrlTargetAddUnknownError'>()),
      delete: endpoint(DevkitAddressCodec, toolAnswer<'ProsperoCtrlTargetDeleteUnknownError'>()),
      setDefault: named(
        'set-default',
        endpoint(DevkitAddressCodec, toolAnswer<'ProsperoCtrlTargetSetDefaultUnknownError'>()),
      ),
      /** Returns the addresses of all devkits in the network. */
      find: endpoint(nothing, toolAnswer<'ProsperoCtrlTargetFindUnknownError', string[]>()),
      disconnect: endpoint(DevkitAddressCodec, toolAnswer<'ProsperoCtrlTargetDisconnectUnknownError'>()),
    },
  ),
  connection: channelTable(
    { root: ctrlRoot, requests: '' },
    {
      /** With `force`, another member loses the connection to the devkit. */
      connect: endpoint(
        record({ hostName: DevkitAddressCodec, force: boolean }),
        trusted<Result<null, null> | null>(),
      ),
    },
  ),
  power: channelTable(
    { root: ctrlRoot, requests: 'power' },
    {
      on: endpoint(someTarget, toolAnswer<'ProsperoCtrlPowerOnUnknownErrorsCodec'>()),
      off: endpoint(someTarget, toolAnswer<'ProsperoCtrlPowerOffUnknownErrorsCodec'>()),
    },
  ),
  package: channelTable(
    { root: ctrlRoot, requests: 'package' },
    { list: endpoint(someTarget, toolAnswer<'ProsperoCtrlPackageListUnknownError', PS5Package[]>()) },
  ),
  prosperoPubCmd: channelTable(
    { root: `${root}/prospero-pub-cmd`, requests: '' },
    { imageInfo: endpoint(text, toolAnswer<'ProsperoPubCmdImageInfoUnknownError', PS5Package>()) },
  ),
  installer: installerChannels<PS5InstallCommand, InstallProgress>(
    `${root}/installer`,
    PS5InstallCommandCodec,
  ),
  deploys: channelTable(
    { root: `${root}/installer`, messages: 'events/devices' },
    {
      ps5InstallerDeviceList: endpoint(nothing, nullable(list(PS5InstallerDeviceCodec))),
      /** The progress of the running install in percent. */
      ps5InstallerProgress: endpoint(nothing, nullable(number)),
      /** Replaces the entry with the same devkit and folder, if there is one. */
      ps5InstallerAddDevice: endpoint(PS5InstallerDeviceCodec),
      ps5InstallerUpdateDevice: endpoint(PS5InstallerDeviceCodec),
      ps5InstallerUpdateDeviceStatus: endpoint(
        record({
          hostName: DevkitAddressCodec,
          appDirectory: text,
          status: nameOf(PS5InstallerDeployStatus),
        }),
      ),
      /** Removes all deployments of a track. Publishes no event. */
      ps5InstallerRemoveDevice: endpoint(text),
      onAdd: named('add', publication(PS5InstallerDeviceCodec)),
      onUpdate: named('update', publication(PS5InstallerDeviceCodec)),
    },
  ),
  launcher: launcherChannels(`${root}/launcher`),
}
