import { channelTable, endpoint } from '../bridge/channels.ts'
import { list, nullable, oneOf, optional, record, text } from '../core/codec.ts'

export const OpenDialogOptionsCodec = record(
  {
    title: optional(text),
    properties: optional(list(oneOf('openFile', 'openDirectory', 'multiSelections'))),
    defaultPath: optional(text),
    filters: optional(list(record({ name: text, extensions: list(text) }))),
  },
  'OpenDialogOptions',
)

export const ShellDialogBridgeChannels = channelTable('/module/electronDialogBridge', {
  /** Returns the chosen paths, or null if the member cancels. */
  showOpenDialogSync: endpoint(OpenDialogOptionsCodec, nullable(list(text))),
  /** Asks the member where to save the text. `fileName` is the suggested name. */
  saveText: endpoint(record({ fileName: text, text }, 'TextToSave')),
})
