/**
 * What the main process remembers of installed builds. A store's `onChange` says only that it has changed:
 * whoever follows one reads again what they need.
 */
import type { ChannelTable, Publication } from '../../../shared/bridge/channels.ts'
import { BuildAttachedFileChannels } from '../../../shared/installers/attached-file.ts'
import { ControlBindingChannels } from '../../../shared/installers/control-binding.ts'
import { ControlReferenceChannels } from '../../../shared/installers/control-reference.ts'
import { DownloadHelperLogChannels } from '../../../shared/installers/helper-log.ts'
import { DownloadInstallationDirectoriesChannels } from '../../../shared/installers/installation-directories.ts'
import { LaunchArgumentsManagerChannels } from '../../../shared/installers/launch-argument.ts'
import {
  OperationDiagnosticChannels,
  SmartBuildControlBindingChannels,
} from '../../../shared/installers/smart-build-stores.ts'
import { DownloadTelemetryChannels, PlayTelemetryChannels } from '../../../shared/installers/telemetry.ts'
import { listenToMessages } from '../bridge/bridge.ts'
import { makeBridgeOperations, makeBridgeSubscribers } from '../bridge/operations.ts'

const makeStoreProxy = <Table extends ChannelTable & { onChange: Publication<null> }>(table: Table) => ({
  bridge: makeBridgeOperations(table),
  pubsub: makeBridgeSubscribers({ onChange: table.onChange }),
})

/** What each installed build is. */
export const ControlBindingProxy = { make: () => makeStoreProxy(ControlBindingChannels) }
/** Which track or single build uses which installed build. */
export const ControlReferenceProxy = { make: () => makeStoreProxy(ControlReferenceChannels) }
export const SmartBuildControlBindingProxy = { make: () => makeStoreProxy(SmartBuildControlBindingChannels) }
export const OperationDiagnosticProxy = { make: () => makeStoreProxy(OperationDiagnosticChannels) }

export const downloadHelperLogProxy = () => makeStoreProxy(DownloadHelperLogChannels)
export const downloadTelemetryProxy = () => makeStoreProxy(DownloadTelemetryChannels)
export const playTelemetryProxy = () => makeStoreProxy(PlayTelemetryChannels)

export const downloadInstallationDirectoriesProxy = {
  bridge: makeBridgeOperations(DownloadInstallationDirectoriesChannels),
}

export const launchArgumentProxy = { bridge: makeBridgeOperations(LaunchArgumentsManagerChannels) }

const { download } = makeBridgeOperations(BuildAttachedFileChannels)

/** Saves a build's attachment where the member chooses. How that went, the two listeners hear. */
export const BuildAttachmentProxy = {
  make: () => ({
    bridge: { add: download },
    onSaved: (listener: () => void) => listenToMessages(BuildAttachedFileChannels.saveSuccessfully, listener),
    onError: (listener: (error: unknown) => void) =>
      listenToMessages(BuildAttachedFileChannels.error, listener),
  }),
}
