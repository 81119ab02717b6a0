import type { MapResourceLock } from '../../../shared/core/locks.ts'
import type { StartedGame } from '../../processes/spawner.ts'
import type { SpawnController } from './spawn-controller.ts'

export interface RunningGames {
  /** Held by the first of a control's running sessions. */
  readonly executingMap: MapResourceLock<SpawnController>
  /** The control of every running session. */
  readonly executingMultiInstance: string[]
}

/** Keeps count of a game's session, and announces its end, until it is over. */
export async function followSession(
  { executingMap, executingMultiInstance }: RunningGames,
  controller: SpawnController,
  { sessionEndPromise }: StartedGame,
): Promise<void> {
  const { controlId } = controller
  // Further sessions find the lock held and run without it.
  void executingMap.run(controlId, controller, () => sessionEndPromise)
  executingMultiInstance.push(controlId)
  await sessionEndPromise
  const at = executingMultiInstance.indexOf(controlId)
  if (at === -1) return
  executingMultiInstance.splice(at, 1)
  executingMap.events.emit('unlocked', { id: controlId, resource: controller })
}
