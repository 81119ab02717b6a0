/**
 * The page's handles on the services of the main process, one for each. They hold no state and decide nothing.
 * Ordinary failures come back as values; a call is only rejected when the service itself has failed.
 */
export { sendComputeTimeAndSize } from '../../../shared/installers/usage-report.ts'
export { downloadManagerProxy } from './download-manager.ts'
export {
  ActionAppProxy,
  autostartManagerRendererProxy,
  commandQueueMapProxy,
  deeplinkProxy,
  desktopNotificationProxy,
  diagnosticLogProxy,
  electronDialogBridgeProxy,
  nimbrelProtocolModuleProxy,
  selfUpdaterProxy,
  sessionManagerProxy,
  SpeedTestRendererProxy,
  stateManagerRendererProxy,
} from './frame.ts'
export type { UpdateState } from './frame.ts'
export { smartBuildManagerProxy } from './smart-build-manager.ts'
export * as SmartBuildRule from './smart-build-rules.ts'
export {
  BuildAttachmentProxy,
  ControlBindingProxy,
  ControlReferenceProxy,
  downloadHelperLogProxy,
  downloadInstallationDirectoriesProxy,
  downloadTelemetryProxy,
  launchArgumentProxy,
  OperationDiagnosticProxy,
  playTelemetryProxy,
  SmartBuildControlBindingProxy,
} from './stores.ts'
export { fetchTenantStatusWithRetry, updateTenantStatusWithRetry } from './tenant-status.ts'
export { commonUploadManagerProxy } from './upload-manager.ts'
