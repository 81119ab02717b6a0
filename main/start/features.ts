import { assistantFeature } from '../assistant/assistant.ts'
import { installationDirectoriesFeature } from '../build-downloader/folders/folders.ts'
import { heldBuildsFeature } from '../build-downloader/held-builds/held-builds.ts'
import { downloadManagerFeature } from '../build-downloader/manager/download-manager.ts'
import { buildAttachedFilesFeature } from '../build-downloader/stores/attached-files.ts'
import { controlBindingsFeature } from '../build-downloader/stores/control-binding-map.ts'
import { controlReferencesFeature } from '../build-downloader/stores/control-reference-map.ts'
import { downloadHelperLogFeature } from '../build-downloader/stores/helper-log.ts'
import { launchArgumentsFeature } from '../build-downloader/stores/launch-arguments.ts'
import { downloadTelemetryFeature, playTelemetryFeature } from '../build-downloader/telemetry/telemetry.ts'
import { devkitFeatures } from '../devkits/devkits.ts'
import { notificationConsoleFeature } from '../devkits/notices/notices.ts'
import { playtestScriptsFeature } from '../playtest-scripts/playtest-scripts.ts'
import { smartBuildFeature } from '../smart-build/smart-build.ts'
import { smartBuildControlBindingsFeature } from '../smart-build/stores/control-bindings.ts'
import { operationDiagnosticsFeature } from '../smart-build/stores/operation-diagnostics.ts'
import { uploadFeature } from '../smart-build/uploads/uploads.ts'
import { autostartFeature } from '../frame/autostart/autostart.ts'
import { dataFolders } from '../frame/data-folders/data-folders.ts'
import { fullDiskFeature } from '../frame/data-folders/full-disk.ts'
import { unfinishedWrites } from '../frame/data-folders/unfinished-writes.ts'
import { consoleMirror, desktopReady, pageBasics, singleInstance } from './first-steps.ts'
import { diagnosticsFeature, speedTestFeature } from '../frame/diagnostics/diagnostics.ts'
import { shellDialogsFeature } from '../frame/dialogs/dialogs.ts'
import type { Feature } from '../frame/hub.ts'
import { linksFeature } from '../frame/links/links.ts'
import { machineLockFeature } from '../frame/machine-lock/machine-lock.ts'
import { settingsAtStartFeature } from '../frame/named-states/settings-at-start.ts'
import { namedStatesFeature } from '../frame/named-states/named-states.ts'
import { desktopNotificationsFeature } from '../frame/notifications/notifications.ts'
import { secretsFeature } from '../frame/secrets/secrets.ts'
import { sessionFeature } from '../frame/session/session.ts'
import { selfUpdaterFeature } from '../frame/updater/updater.ts'
import { trayFeature, windowFeature } from '../frame/window/window.ts'

/**
 * The start of the main process, from top to bottom. Each entry waits for the one before it. Features in an inner list
 * start together.
 */
export const startUpOrder: readonly (Feature | readonly Feature[])[] = [
  singleInstance,
  desktopReady,
  consoleMirror,
  diagnosticsFeature,
  dataFolders,
  machineLockFeature,
  // From here on, no other hub can work on the member's data.
  unfinishedWrites,
  fullDiskFeature,
  pageBasics,
  shellDialogsFeature,
  windowFeature,
  secretsFeature,
  namedStatesFeature,
  selfUpdaterFeature,
  autostartFeature,
  sessionFeature,
  linksFeature,
  [
    controlBindingsFeature,
    smartBuildControlBindingsFeature,
    operationDiagnosticsFeature,
    downloadHelperLogFeature,
    controlReferencesFeature,
    settingsAtStartFeature,
  ],
  installationDirectoriesFeature,
  heldBuildsFeature,
  downloadManagerFeature,
  launchArgumentsFeature,
  uploadFeature,
  [downloadTelemetryFeature, playTelemetryFeature],
  notificationConsoleFeature,
  devkitFeatures,
  buildAttachedFilesFeature,
  desktopNotificationsFeature,
  smartBuildFeature,
  playtestScriptsFeature,
  speedTestFeature,
  assistantFeature,
  trayFeature,
]
