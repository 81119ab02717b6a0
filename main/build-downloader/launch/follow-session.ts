import type { MapResourceLock } from '../../../shared/core/locks.ts'
import type { StartedGame } from '../../processes/spawner.ts'
import type { RememberedGames, RunningGame } from './running-games.ts'
import type { SpawnController } from './spawn-controller.ts'

export interface RunningGames {
  /** Held by the first of a control's running sessions. */
  readonly executingMap: MapResourceLock<SpawnController>
  /** The control of every running session. */
  readonly executingMultiInstance: string[]
}

/** Keeps count of a game's session, and announces its end, until it is over. */
async function followSession(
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

interface Following {
  games: RunningGames
  remembered: RememberedGames
}

/** Follows a session to its end. Its process is remembered, in case the hub is killed before. */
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

/** The same for a game that an earlier hub has started. */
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
