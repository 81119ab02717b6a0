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
  /** Every request answers null without the SDK, and fails with the tool's words when the tool does. */
  common: channelTable(
    { root, requests: '', messages: 'subs' },
    {
      getConnectionStatus: named(
        'status',
        endpoint(DevkitAddressCodec, nullable(nameOf(SwitchConnectionStatus))),
      ),
      /** Also registers what it finds, which may take longer than the answer. */
      discoverDevkitTarget: endpoint(nothing, devkits),
      getListDevkitTarget: endpoint(nothing, devkits),
      getDefaultDevkit: endpoint(nothing, nullable(NintendoSwitchDevkitCodec)),
      setDefaultDevkit: endpoint(DevkitAddressCodec, toolOutput),
      registerDevkit: endpoint(DevkitAddressCodec),
      removeDevkit: endpoint(DevkitAddressCodec),
      /** By force, it takes the devkit away from another member. */
      connectDevkit: endpoint(record({ ipAddress: DevkitAddressCodec, isForce: boolean }), toolOutput),
      disconnectDevkit: endpoint(DevkitAddressCodec, toolOutput),
      getFirmwareVersion: endpoint(DevkitAddressCodec, toolOutput),
      /** A request that has failed. */
      onError: named('error', publication(record({ message: text }))),
    },
  ),
  installer: installerChannels<NintendoSwitchInstallCommand, InstallProgress>(
    `${root}/installer`,
    NintendoSwitchInstallCommandCodec,
  ),
}
