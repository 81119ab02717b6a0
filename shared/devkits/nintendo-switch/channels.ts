import { channelTable, endpoint, named, publication } from '../../bridge/channels.ts'
import { boolean, list, nameOf, nothing, nullable, record, text } from '../../core/codec.ts'
import { DevkitAddressCodec, installerChannels } from '../installer.ts'
import type { InstallProgress } from '../installer.ts'
import {
  SwitchConnectionStatus,
  NintendoSwitchDevkitCodec,
  NintendoSwitchInstallCommandCodec,
} from './records.ts'
import type { NintendoSwitchInstallCommand } from './records.ts'

const root = '/module/gameConsoleManager/nintendoSwitch'

const devkits = nullable(list(NintendoSwitchDevkitCodec))
const toolOutput = nullable(text)

export const nintendoSwitchChannel = {
  /** Requests return null without the SDK. If the tool fails, they reject with its message. */
  common: channelTable(
    { root, requests: '', messages: 'subs' },
    {
      getConnectionStatus: named(
        'status',
        endpoint(DevkitAddressCodec, nullable(nameOf(SwitchConnectionStatus))),
      ),
      /** Also registers the devkits that it finds. It may reply before they are all registered. */
      discoverDevkitTarget: endpoint(nothing, devkits),
      getListDevkitTarget: endpoint(nothing, devkits),
      getDefaultDevkit: endpoint(nothing, nullable(NintendoSwitchDevkitCodec)),
      setDefaultDevkit: endpoint(DevkitAddressCodec, toolOutput),
      registerDevkit: endpoint(DevkitAddressCodec),
      removeDevkit: endpoint(DevkitAddressCodec),
      /** With `isForce`, other members lose their connection to the devkit. */
      connectDevkit: endpoint(record({ ipAddress: DevkitAddressCodec, isForce: boolean }), toolOutput),
      disconnectDevkit: endpoint(DevkitAddressCodec, toolOutput),
      getFirmwareVersion: endpoint(DevkitAddressCodec, toolOutput),
      /** Sent when a request has failed. */
      onError: named('error', publication(record({ message: text }))),
    },
  ),
  installer: installerChannels<NintendoSwitchInstallCommand, InstallProgress>(
    `${root}/installer`,
    NintendoSwitchInstallCommandCodec,
  ),
}
