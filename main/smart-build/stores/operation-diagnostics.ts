/** Every operation of the maker's tool, so that the member can send its diagnostics later. */
import path from 'node:path'

import {
  OperationDiagnosticChannels,
  SmartBuildOperationDiagnosticCodec,
} from '../../../shared/installers/smart-build-stores.ts'
import type { SmartBuildOperationDiagnostic } from '../../../shared/installers/smart-build-stores.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { publishChanges } from '../../build-downloader/stores/publish-changes.ts'
import { bindToStorage } from '../../files/list-file.ts'
import type { ListFilePaths } from '../../files/list-file.ts'
import { makeRecordStore } from '../../files/record-store.ts'
import type { RecordStore } from '../../files/record-store.ts'
import { dataDirPaths } from '../../frame/data-folders/data-dir-paths.ts'
import { service } from '../../frame/hub.ts'
import type { Feature } from '../../frame/hub.ts'

export interface SmartBuildOperationDiagnosticMap extends Omit<
  RecordStore<SmartBuildOperationDiagnostic, 'operationId'>,
  'find'
> {
  getById(operationId: string): SmartBuildOperationDiagnostic | null
}

export const SmartBuildOperationDiagnosticMapHelper = {
  make(): SmartBuildOperationDiagnosticMap {
    const { find, ...store } = makeRecordStore<SmartBuildOperationDiagnostic, 'operationId'>('operationId')
    return { ...store, getById: find }
  },
}

function bind(bridge: MainBridge, map: SmartBuildOperationDiagnosticMap): void {
  bridge.bindEndpoints(OperationDiagnosticChannels, {
    add: map.add,
    update: map.update,
    remove: map.remove,
    getAll: map.getAll,
    getById: map.getById,
  })
  publishChanges(bridge, map, OperationDiagnosticChannels.onChange)
}

const createPaths = (dataDirs: { getAppDataDir(): string }): ListFilePaths => ({
  main: () => path.join(dataDirs.getAppDataDir(), 'smartbuild-operation'),
  backup: () => path.join(dataDirs.getAppDataDir(), 'smartbuild-operation.bak'),
})

export const operationDiagnostics = service<SmartBuildOperationDiagnosticMap>('operation diagnostics')

export const operationDiagnosticsFeature: Feature = {
  name: 'operation diagnostics',
  channels: [OperationDiagnosticChannels],
  async start(hub) {
    const map = SmartBuildOperationDiagnosticMapHelper.make()
    await bindToStorage(map, SmartBuildOperationDiagnosticCodec, createPaths(hub.use(dataDirPaths)))
    bind(hub.bridge, map)
    hub.provide(operationDiagnostics, map)
  },
}
