import { autostartFeature } from './autostart/autostart.ts'
import { dataFolders } from './data-folders/data-folders.ts'
import { consoleMirror, desktopPause, pageBasics, singleInstance } from './first-steps.ts'
import { firstWindow } from './first-window.ts'
import type { Feature } from './hub.ts'
import { machineLockFeature } from './machine-lock/machine-lock.ts'
import { defaultDownloadDirFeature } from './named-states/default-download-dir.ts'
import { namedStatesFeature } from './named-states/named-states.ts'
import { secretsFeature } from './secrets/secrets.ts'

/**
 * The start of the main process from top to bottom. Each line waits for the one before it; those of an inner
 * list start together.
 */
export const startUpOrder: readonly (Feature | readonly Feature[])[] = [
  singleInstance,
  desktopPause,
  consoleMirror,
  dataFolders,
  machineLockFeature,
  // From here on this is the only hub that works on the member's data.
  pageBasics,
  firstWindow,
  secretsFeature,
  namedStatesFeature,
  autostartFeature,
  [defaultDownloadDirFeature],
]
