import { autostartFeature } from './autostart/autostart.ts'
import { dataFolders } from './data-folders/data-folders.ts'
import { unfinishedWrites } from './data-folders/unfinished-writes.ts'
import { consoleMirror, desktopReady, pageBasics, singleInstance } from './first-steps.ts'
import { diagnosticsFeature, speedTestFeature } from './diagnostics/diagnostics.ts'
import { shellDialogsFeature } from './dialogs/dialogs.ts'
import type { Feature } from './hub.ts'
import { linksFeature } from './links/links.ts'
import { machineLockFeature } from './machine-lock/machine-lock.ts'
import { defaultDownloadDirFeature } from './named-states/default-download-dir.ts'
import { namedStatesFeature } from './named-states/named-states.ts'
import { desktopNotificationsFeature } from './notifications/notifications.ts'
import { secretsFeature } from './secrets/secrets.ts'
import { sessionFeature } from './session/session.ts'
import { selfUpdaterFeature } from './updater/updater.ts'
import { trayFeature, windowFeature } from './window/window.ts'

/**
 * The start of the main process from top to bottom. Each line waits for the one before it; those of an inner
 * list start together.
 */
export const startUpOrder: readonly (Feature | readonly Feature[])[] = [
  singleInstance,
  desktopReady,
  consoleMirror,
  diagnosticsFeature,
  dataFolders,
  machineLockFeature,
  // From here on this is the only hub that works on the member's data.
  unfinishedWrites,
  pageBasics,
  shellDialogsFeature,
  windowFeature,
  secretsFeature,
  namedStatesFeature,
  selfUpdaterFeature,
  autostartFeature,
  sessionFeature,
  linksFeature,
  [defaultDownloadDirFeature],
  desktopNotificationsFeature,
  speedTestFeature,
  trayFeature,
]
