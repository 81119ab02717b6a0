/** What each installed build is: the store that both installers and the page look controls up in. */
import { anyRecord, list, nullable, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { recordStoreChannels, storeEndpoint } from './store-channels.ts'

export const ControlBindingCodec = record({ criteria: anyRecord, controlId: text }, 'ControlBinding')
export type ControlBinding = TypeOf<typeof ControlBindingCodec>

const PREFIX = '/module/downloadManagerControlBinding'

export const ControlBindingChannels = {
  ...recordStoreChannels(PREFIX, ControlBindingCodec, 'controlId'),
  getByControlId: storeEndpoint(PREFIX, 'getByControlId', text, nullable(ControlBindingCodec)),
  getByControlIds: storeEndpoint(PREFIX, 'getByControlIds', list(text), list(ControlBindingCodec)),
  listByCriteria: storeEndpoint(PREFIX, 'listByCriteria', anyRecord, list(ControlBindingCodec)),
}
