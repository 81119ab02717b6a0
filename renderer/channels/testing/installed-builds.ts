import { InstallationEngineProvider } from '../../installation/installation-engine.tsx'
import {
  LocalBlocksCacheRoot,
  TrackInstallationAutomationPersistorProvider,
} from '../../installation-orchestration/automation/automation.ts'
import { IdenticalBuildLayerProvider } from '../../installation-orchestration/identical-build-layer.ts'
import { RecordStoresProvider } from '../../installation-orchestration/cache/cache.ts'

/** Without these providers a channel's page waits for the installed builds for ever. */
export const providers = [
  IdenticalBuildLayerProvider,
  RecordStoresProvider,
  TrackInstallationAutomationPersistorProvider,
  LocalBlocksCacheRoot,
  InstallationEngineProvider,
]
