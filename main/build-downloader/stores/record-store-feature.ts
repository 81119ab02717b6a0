/** Record stores of the hub: kept in a file and its ".bak" twin, and open to every page. */
import path from 'node:path'

import type { ChannelTable, Publication } from '../../../shared/bridge/channels.ts'
import type { Codec } from '../../../shared/core/codec.ts'
import type { EndpointHandlers } from '../../bridge/bridge.ts'
import { bindToStorage } from '../../files/list-file.ts'
import type { StoredRecords } from '../../files/list-file.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import type { Feature, Service } from '../../frame/hub.ts'
import { publishChanges } from './publish-changes.ts'

interface RecordStoreOptions<T, Table, Store> {
  name: string
  channels: Table
  recordCodec: Codec<T>
  fileName: string
  /** Answers every endpoint of the table with the operation of the same name. */
  make(): Store
  /** Under which other features find the store. */
  service?: Service<Store>
}

export const makeRecordStoreFeature = <
  T,
  Table extends ChannelTable & { onChange: Publication<null> },
  Store extends StoredRecords<T> & EndpointHandlers<Table>,
>(
  options: RecordStoreOptions<T, Table, Store>,
): Feature => ({
  name: options.name,
  channels: [options.channels],
  async start(hub) {
    const { channels, fileName } = options
    const store = options.make()
    const fileNamed = (name: string) => () => path.join(hub.use(dataDirPaths).getAppDataDir(), name)
    const files = { main: fileNamed(fileName), backup: fileNamed(`${fileName}.bak`) }
    const storage = await bindToStorage(store, options.recordCodec, files)
    hub.onStop(storage.settled)
    hub.bridge.bindEndpoints(channels, store)
    publishChanges(hub.bridge, store, channels.onChange)
    if (options.service) hub.provide(options.service, store)
  },
})
