/** Small values that survive a restart: those of the page, the settings, and those of main-process features. */
import { StateManagerChannels } from '../../../shared/frame/named-states.ts'
import { dataDirPaths } from '../data-folders/data-dir-paths.ts'
import { service } from '../hub.ts'
import type { Feature } from '../hub.ts'
import { makeStateManager } from './state-manager.ts'
import type { StateManager } from './state-manager.ts'
import { StateManagerPathsHelper } from './state-paths.ts'

export { UNUSABLE_SETTING_STATE_KEY } from './state-manager.ts'
export type { StateManager } from './state-manager.ts'

export const stateManager = service<StateManager>('named states')

const LAUNCH_ARGUMENTS_KEY = ['track-local-launch-args']

/** Launch arguments are stored under another key now, and an empty record in the older form only gets in the way. */
async function removeEmptyLaunchArguments(states: StateManager): Promise<void> {
  const stored = await states.loadPersistentNamedState({ key: LAUNCH_ARGUMENTS_KEY })
  if (stored._tag === 'Left' || !['', '{}'].includes(stored.right)) return
  states.removePersistentNamedState({ key: LAUNCH_ARGUMENTS_KEY }).catch(console.error)
}

export const namedStatesFeature: Feature = {
  name: 'named states',
  channels: [StateManagerChannels],
  async start(hub) {
    const statePersistPaths = StateManagerPathsHelper.make(hub.use(dataDirPaths))
    const states = makeStateManager({ statePersistPaths, secrets: hub.shell.secrets })
    await states.protectStoredSecrets()
    hub.provide(stateManager, states)
    hub.bridge.bindEndpoints(StateManagerChannels, states)
    await removeEmptyLaunchArguments(states)
  },
}
