import { channelTable, endpoint, named, publication } from '../../bridge/channels.ts'
import { list, nothing, record, text } from '../../core/codec.ts'
import { installerChannels } from '../installer.ts'
import type { InstallProgress } from '../installer.ts'
import { IosDeviceCodec, IosInstallCommandCodec } from './records.ts'
import type { IosInstallCommand } from './records.ts'

const root = '/module/gameConsoleManager/iOS'

export const iOSChannel = {
  common: channelTable(
    { root, requests: '', messages: 'subs' },
    {
      /** Rejects if one of the tools fails. */
      getListDevkitTarget: endpoint(nothing, list(IosDeviceCodec)),
      /** Sent when listing the devices has failed. */
      onError: named('error', publication(record({ message: text }))),
    },
  ),
  installer: installerChannels<IosInstallCommand, InstallProgress>(
    `${root}/installer`,
    IosInstallCommandCodec,
  ),
}
