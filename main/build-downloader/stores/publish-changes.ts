import type { Publication } from '../../../shared/bridge/channels.ts'
import type { BaseAppEvent } from '../../../shared/core/events.ts'
import type { MainBridge } from '../../bridge/bridge.ts'

interface Changing {
  readonly events: Pick<BaseAppEvent<{ change: never }>, 'subscribe'>
}

/** Tells every page that a store has changed, but not what. Pages reload what they need. */
export function publishChanges(bridge: MainBridge, store: Changing, onChange: Publication<null>): void {
  const publisher = bridge.makePublisher(onChange)
  store.events.subscribe('change', () => publisher.sendToAll(null))
}
