/**
 * Decides what a card shows about its build on the default devkit, from top to bottom. Depends only on its arguments.
 */
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import type { Package } from '../../../shared/devkits/playstation/records.ts'
import type { PollState } from '../kit/poll.ts'
import { findDefaultConsole } from './devkits.ts'
import type { ConsoleDevkit, ConsoleDevkits } from './devkits.ts'
import type { BuildOnDevkit } from './titles.ts'

export interface ConsoleCardKnown {
  devkits: Pick<ConsoleDevkits, 'list' | 'failure'>
  /** The game in the build's folder. */
  game: PollState<Package>
  /** The build on the default devkit. */
  there: BuildOnDevkit
  /** The deploy of the build, if there is one. */
  deploy: { address: string; isQueued: boolean } | null
  isStopping: boolean
}

export type ConsoleAct =
  | { t: 'waiting' }
  | { t: 'no package'; failure: ErrorRecord }
  | { t: 'no devkit' }
  | { t: 'not connected' }
  /** The following states have a default devkit that is connected to this machine. */
  | { t: 'off'; devkit: ConsoleDevkit }
  | { t: 'devkit fails'; failure: ErrorRecord }
  | { t: 'deploy'; devkit: ConsoleDevkit }
  | { t: 'play'; devkit: ConsoleDevkit }
  | { t: 'deploying'; address: string; isQueued: boolean }
  | { t: 'running'; address: string; processId: string; isOther: boolean }

export function describeConsoleCard(known: ConsoleCardKnown): ConsoleAct[] {
  const { devkits, there, deploy } = known
  const devkit = findDefaultConsole(devkits)
  const deploying: ConsoleAct[] = deploy ? [{ t: 'deploying', ...deploy }] : []
  if (known.isStopping) return [...deploying, { t: 'waiting' }]
  if (devkit && there.processId !== null) {
    const isOther = !there.isInstalled && !there.failure
    return [...deploying, { t: 'running', address: devkit.address, processId: there.processId, isOther }]
  }
  return deploy && !deploy.isQueued ? deploying : [...deploying, describeNext(known, devkit)]
}

function describeNext(
  { devkits, game, there }: ConsoleCardKnown,
  devkit: ConsoleDevkit | undefined,
): ConsoleAct {
  if (!game.data && game.failure) return { t: 'no package', failure: game.failure }
  if (!devkits.list)
    return devkits.failure ? { t: 'devkit fails', failure: devkits.failure } : { t: 'waiting' }
  if (devkits.list.length === 0) return { t: 'no devkit' }
  if (devkit?.connection !== 'connected') return { t: 'not connected' }
  if (!devkit.isAwake) return { t: 'off', devkit }
  if (there.failure) return { t: 'devkit fails', failure: there.failure }
  // The build may already be installed, and "Deploy" would send all of it again.
  if (there.isInstalled === null) return { t: 'waiting' }
  return { t: there.isInstalled ? 'play' : 'deploy', devkit }
}
