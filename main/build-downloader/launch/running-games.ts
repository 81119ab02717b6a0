/**
 * Saves which games are running. They continue when the hub is killed, and after its restart it must neither remove
 * nor change a build that is being played.
 */
import { repeat } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { list, number, record, text } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import { makeStoreFile } from '../../files/store-file.ts'
import { endProcessTree } from '../../processes/end-process-tree.ts'
import type { StartedGame } from '../../processes/spawner.ts'
import { identifyProcess, isStillProcess } from '../../processes/identify-process.ts'
import { isRunning } from '../../processes/process-facts.ts'

const LOOK_MS = 2000
/** On most systems, identifying a process means starting another program, so it is done only once a minute. */
const LOOKS_PER_QUESTION = 30

const RunningGameCodec = record({ controlId: text, pid: number, process: text }, 'RunningGame')
export type RunningGame = TypeOf<typeof RunningGameCodec>

export interface RememberedGames {
  remember(controlId: string, game: Pick<StartedGame, 'pid' | 'program'>): Promise<void>
  forget(pid: number): void
  /** The games that were started before the hub was killed and are still running. */
  findRunning(): Promise<RunningGame[]>
  /** Resolves when the game has ended, for whatever reason. */
  waitForEnd(game: RunningGame): Promise<void>
  /** Ends the game. Does nothing if its process id belongs to another process by now. */
  end(game: RunningGame): Promise<void>
}

interface RememberedGamesOptions {
  file: string
  platform: NodePlatform
  clock: Clock
}

export function makeRememberedGames({ file, platform, clock }: RememberedGamesOptions): RememberedGames {
  const games = new Map<number, RunningGame>()
  const storage = makeStoreFile(list(RunningGameCodec), { main: () => file }, clock)
  const save = () => storage.save([...games.values()])

  const isStillRunning = ({ pid, process }: RunningGame) => isStillProcess(pid, process, platform)

  return {
    async end(game) {
      if (await isStillRunning(game)) await endProcessTree(game.pid, platform, { isGame: true })
    },
    async remember(controlId, { pid, program }) {
      const process = await identifyProcess(pid, platform, program)
      if (process === null) return
      games.set(pid, { controlId, pid, process })
      save()
    },
    forget(pid) {
      if (games.delete(pid)) save()
    },
    async findRunning() {
      for (const game of (await storage.load()) ?? []) {
        if (await isStillRunning(game)) games.set(game.pid, game)
      }
      return [...games.values()]
    },
    waitForEnd: (game) =>
      new Promise((resolve) => {
        let looks = 0
        const stop = repeat(clock, LOOK_MS, async () => {
          looks += 1
          const isSure = looks % LOOKS_PER_QUESTION === 0
          if (isRunning(game.pid) && (!isSure || (await isStillRunning(game)))) return
          stop()
          resolve()
        })
      }),
  }
}
