import type { MapResourceLock } from '../../../shared/core/locks.ts'
import type { StartedGame } from '../../processes/spawner.ts'
import type { RememberedGames, RunningGame } from './running-games.ts'
import type { SpawnController } from './spawn-controller.ts'

export interface RunningGames {
  /** Locked by the first running session of a control. */
  readonly executingMap: MapResourceLock<SpawnController>
  /** The control id of every running session. An id may occur several times. */
  readonly executingMultiInstance: string[]
}

/** Counts a session as running until it ends, and announces its end. */
async function followSession(
  { executingMap, executingMultiInstance }: RunningGames,
  controller: SpawnController,
  { sessionEndPromise }: StartedGame,
): Promise<void> {
  const { controlId } = controller
  // Further sessions find the control locked, and run without the lock.
  void executingMap.run(controlId, controller, () => sessionEndPromise)
  executingMultiInstance.push(controlId)
  await sessionEndPromise
  const at = executingMultiInstance.indexOf(controlId)
  if (at === -1) return
  executingMultiInstance.splice(at, 1)
  executingMap.events.emit('unlocked', { id: controlId, resource: controller })
}

interface Following {
  games: RunningGames
  remembered: RememberedGames
}

/** Follows a session until it ends. Its process is saved, in case the hub is killed before. */
export async function followGame(
  { games, remembered }: Following,
  controller: SpawnController,
  game: StartedGame,
): Promise<void> {
  const ended = followSession(games, controller, game)
  await remembered.remember(controller.controlId, game)
  await ended
  remembered.forget(game.pid)
}

/** The same for a game that was started before the hub was killed. */
export function followEarlierGame(
  following: Following,
  controller: SpawnController,
  game: RunningGame,
): Promise<void> {
  controller.abortController.signal.addEventListener('abort', () => void following.remembered.end(game))
  const end = following.remembered.waitForEnd(game)
  const sessionEndPromise = end.then(() => ({ code: null, signal: null }))
  return followGame(following, controller, { pid: game.pid, sessionEndPromise })
}
