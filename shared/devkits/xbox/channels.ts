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

/** `gameDK` tells whether the vendor's tools are there. Without them, those of the next three tables answer null. */
export const channels = {
  gameDK: channelTable(root, {
    /** The folder of the tools. It is looked for once, when the hub starts. */
    checkGameDK: endpoint(nothing, nullable(text)),
  }),
  xbApp: channelTable(
    { root, requests: 'bridge/xbapp' },
    {
      list: endpoint(record({ deviceAddress }), toolAnswer<'XBAppListUnknownError', XBAppPackage[]>()),
      /** `appsList` is what `list` has answered. */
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
      /** The address of the devkit that the vendor's tools use when none is named. */
      getCurrentDefault: endpoint(nothing, toolAnswer<'XBConnectGetDefaultUnknownError', string | null>()),
      /** False when the tool has set another one. */
      setDefault: endpoint(device, toolAnswer<'XBConnectSetDefaultUnknownError', boolean>()),
      /** A devkit that cannot be reached is no failure here. */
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
    /** Does nothing while an equal command waits or runs, nor without the tools. */
    enqueueInstallation: named('queue/install', endpoint(XboxInstallCommandCodec)),
    /** Takes equal commands off the queue, and stops the install if it is the running one. */
    cancelInstallation: named('queue/cancel', endpoint(XboxInstallCommandCodec)),
    /** The running command first. */
    getReadonlyQueue: named('queue/getQueue', endpoint(nothing, list(XboxInstallCommandCodec))),
    getStatus: named('runner/getStatus', endpoint(nothing, trusted<XboxInstallRunnerStatus | null>())),
    enqueuePub: named('enqueue', publication(XboxInstallCommandCodec)),
    cancelPub: named('cancelled', publication(XboxInstallCommandCodec)),
    // Spelt so on the wire.
    installingCommandChanged: named('installCommanChanged', publication(nullable(XboxInstallCommandCodec))),
    status: publication(trusted<XboxInstallRunnerStatus | null>()),
    message: publication(trusted<XboxInstallTold<XBAppInstallLine>>()),
    error: publication(trusted<XboxInstallTold<ErrorRecord | XBAppInstallFailure>>()),
  }),
  /** The member's devkits. They are served with and without the tools. */
  xboxManager: channelTable(`${root}/XboxDeviceManager`, {
    listDevices: named('list', endpoint(nothing, dictionary(XboxDeviceCodec))),
    loadXboxOneDefault: endpoint(nothing, DefaultXboxCodec),
    loadXSXDefault: endpoint(nothing, DefaultXboxCodec),
    /** Does nothing when the address is known. */
    addDevice: named('add', endpoint(record({ ...XboxDeviceCodec.fields, ...device.fields }))),
    /** Replaces the devkit, which keeps its address. */
    updateDevice: named('update', endpoint(record({ address: text, data: XboxDeviceCodec }))),
    /** Ends its installs, and clears a default that names it. */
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
