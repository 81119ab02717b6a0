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
  /** Replies with the chosen paths, or null when the member has cancelled. */
  showOpenDialogSync: endpoint(OpenDialogOptionsCodec, nullable(list(text))),
  /** Saves a text of the page where the member wants it, under this name unless they choose another. */
  saveText: endpoint(record({ fileName: text, text }, 'TextToSave')),
})
