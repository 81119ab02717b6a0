/** Lists all operations of the maker's tool, so that the member can send their diagnostics later. */
import { makeRecordStoreFeature } from '../../build-downloader/stores/stores.ts'
import {
  OperationDiagnosticChannels,
  SmartBuildOperationDiagnosticCodec,
} from '../../../shared/installers/smart-build-stores.ts'
import type { SmartBuildOperationDiagnostic } from '../../../shared/installers/smart-build-stores.ts'
import { makeRecordStore } from '../../files/record-store.ts'
import type { RecordStore } from '../../files/record-store.ts'
import { service } from '../../frame/hub.ts'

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

export const operationDiagnostics = service<SmartBuildOperationDiagnosticMap>('operation diagnostics')

export const operationDiagnosticsFeature = makeRecordStoreFeature({
  name: 'operation diagnostics',
  channels: OperationDiagnosticChannels,
  recordCodec: SmartBuildOperationDiagnosticCodec,
  fileName: 'smartbuild-operation',
  make: SmartBuildOperationDiagnosticMapHelper.make,
  service: operationDiagnostics,
})
