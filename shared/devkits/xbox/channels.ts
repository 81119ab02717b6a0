import { channelTable, endpoint, named, publication } from '../../bridge/channels.ts'
import { dictionary, list, nothing, nullable, record, text, trusted } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import type { ErrorRecord } from '../../core/errors.ts'
import { DevkitAddressCodec } from '../installer.ts'
import { toolAnswer } from '../tool-answer.ts'
import type { XBConnectDefaultUnreachable } from './errors.ts'
import { DefaultXboxCodec, XBAppPackageCodec, XboxDeviceCodec, XboxInstallCommandCodec } from './records.ts'
import type {
  XBAppInstallFailure,
  XBAppInstallLine,
  XBAppPackage,
  XBAppQueryState,
  XBAppTerminateOutcome,
  XBConnectInfo,
  XBDiagInfoResult,
  XboxInstallRunnerStatus,
  XboxInstallTold,
} from './records.ts'

const root = '/module/gameConsoleManager/xbox'

const device = record({ address: DevkitAddressCodec })
const deviceAddress = DevkitAddressCodec

/**
 * `gameDK` tells whether the vendor's tools are installed. Without them, the requests of `xbApp`, `xbDiagInfo` and
 * `xbConnect` return null.
 */
export const channels = {
  gameDK: channelTable(root, {
    /** Returns the folder of the tools, or null. The hub looks for it only once, when it starts. */
    checkGameDK: endpoint(nothing, nullable(text)),
  }),
  xbApp: channelTable(
    { root, requests: 'bridge/xbapp' },
    {
      list: endpoint(record({ deviceAddress }), toolAnswer<'XBAppListUnknownError', XBAppPackage[]>()),
      /** Pass the reply of `list` as `appsList`. */
      query: endpoint(
        record({ deviceAddress, appDirectory: text, appsList: list(XBAppPackageCodec) }),
        toolAnswer<
          | 'XBAppQueryFindManifestError'
          | 'XBAppQueryMissingManifestError'
          | 'XBAppQueryAmbigousManifestError'
          | 'XBAppQueryUnknownError',
          XBAppQueryState
        >(),
      ),
      terminate: endpoint(
        record({ deviceAddress, packageFullName: text }),
        toolAnswer<'XBAppTerminateUnknownError', XBAppTerminateOutcome>(),
      ),
    },
  ),
  xbDiagInfo: channelTable(
    { root, requests: 'bridge/xbdiaginfo' },
    {
      index: endpoint(
        record({ deviceAddress }),
        toolAnswer<'XBDiagInfoUnreachable' | 'XBDiagInfoUnknownError', XBDiagInfoResult>(),
      ),
    },
  ),
  xbConnect: channelTable(
    { root, requests: 'bridge/xbconnect' },
    {
      /** The default devkit of the vendor's tools. */
      getCurrentDefault: endpoint(nothing, toolAnswer<'XBConnectGetDefaultUnknownError', string | null>()),
      /** Returns false if the tool has set a different devkit. */
      setDefault: endpoint(device, toolAnswer<'XBConnectSetDefaultUnknownError', boolean>()),
      /** An unreachable devkit is returned as a result (`Right`), not as an error. */
      connectDefault: endpoint(
        nothing,
        toolAnswer<
          'XBConnectDefaultUnknownError',
          XBConnectInfo | TypeOf<typeof XBConnectDefaultUnreachable.codec>
        >(),
      ),
      query: endpoint(
        device,
        toolAnswer<'XBConnectQueryUnreachable' | 'XBConnectQueryUnknownError', XBConnectInfo>(),
      ),
    },
  ),
  xboxInstaller: channelTable(`${root}/XboxInstallRunner`, {
    /** Does nothing if an equal command is waiting or running, or if the tools are missing. */
    enqueueInstallation: named('queue/install', endpoint(XboxInstallCommandCodec)),
    /** Removes equal commands from the queue and stops the install if it is running. */
    cancelInstallation: named('queue/cancel', endpoint(XboxInstallCommandCodec)),
    /** The running command comes first. */
    getReadonlyQueue: named('queue/getQueue', endpoint(nothing, list(XboxInstallCommandCodec))),
    getStatus: named('runner/getStatus', endpoint(nothing, trusted<XboxInstallRunnerStatus | null>())),
    enqueuePub: named('enqueue', publication(XboxInstallCommandCodec)),
    cancelPub: named('cancelled', publication(XboxInstallCommandCodec)),
    // The typo is part of the wire name.
    installingCommandChanged: named('installCommanChanged', publication(nullable(XboxInstallCommandCodec))),
    status: publication(trusted<XboxInstallRunnerStatus | null>()),
    message: publication(trusted<XboxInstallTold<XBAppInstallLine>>()),
    error: publication(trusted<XboxInstallTold<ErrorRecord | XBAppInstallFailure>>()),
  }),
  /** The member's list of devkits. It works without the tools. */
  xboxManager: channelTable(`${root}/XboxDeviceManager`, {
    listDevices: named('list', endpoint(nothing, dictionary(XboxDeviceCodec))),
    loadXboxOneDefault: endpoint(nothing, DefaultXboxCodec),
    loadXSXDefault: endpoint(nothing, DefaultXboxCodec),
    /** Does nothing if the address is already on the list. */
    addDevice: named('add', endpoint(record({ ...XboxDeviceCodec.fields, ...device.fields }))),
    /** Replaces all fields except the address. */
    updateDevice: named('update', endpoint(record({ address: text, data: XboxDeviceCodec }))),
    /** Also cancels the devkit's installs. If it was the default devkit, there is none afterwards. */
    removeDeviceByAddress: named('remove', endpoint(record({ address: text }))),
    updateXboxOneDefaultDevice: endpoint(record({ address: nullable(text) })),
    updateXSXDefaultDevice: endpoint(record({ address: nullable(text) })),
    add: publication(XboxDeviceCodec),
    remove: publication(XboxDeviceCodec),
    update: publication(XboxDeviceCodec),
    setDefaultXboxOne: named('updateXboxOneDefaultDevice', publication(DefaultXboxCodec)),
    setDefaultXSX: named('updateXSXDefaultDevice', publication(DefaultXboxCodec)),
  }),
}
