/** Decides what the card of a build for several devkits shows, from top to bottom. Depends only on its arguments. */
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import type { Package } from '../../../shared/devkits/playstation/records.ts'
import type { PollState } from '../kit/poll.ts'
import type { ConsoleDevkit, ConsoleDevkits } from '../playstation/devkits.ts'
import type { BuildOnDevkit } from '../playstation/titles.ts'

export interface ManyCardKnown {
  devkits: Pick<ConsoleDevkits, 'list' | 'failure'>
  /** The default device of the track, if this machine knows it. Undefined for groups. */
  devkit: ConsoleDevkit | undefined
  /** The game in the build's folder. */
  game: PollState<Package>
  there: BuildOnDevkit
  deploy: 'none' | 'begins' | 'waits' | 'runs'
  isStopping: boolean
}

export type ManyAct =
  | { t: 'waiting' }
  | { t: 'no package'; failure: ErrorRecord }
  | { t: 'no devkit' }
  | { t: 'deploying' }
  | { t: 'queued' }
  | { t: 'running'; address: string; processId: string; isOther: boolean }
  | { t: 'deploy' }
  /** The next two are shown below the button, since the build can go to another devkit. */
  | { t: 'off'; devkit: ConsoleDevkit }
  | { t: 'devkit fails'; failure: ErrorRecord }

export function describeManyCard(known: ManyCardKnown): ManyAct[] {
  const { devkit, there, deploy, isStopping } = known
  const acts: ManyAct[] = []
  if (deploy === 'begins' || deploy === 'runs') acts.push({ t: 'deploying' })
  if (isStopping) acts.push({ t: 'waiting' })
  else if (devkit && there.processId !== null) {
    const isOther = !there.isInstalled && !there.failure
    acts.push({ t: 'running', address: devkit.address, processId: there.processId, isOther })
  }
  if (deploy === 'waits') acts.push({ t: 'queued' })
  return acts.length > 0 ? acts : describeNext(known)
}

function describeNext({ devkits, devkit, game, there }: ManyCardKnown): ManyAct[] {
  if (!game.data && game.failure) return [{ t: 'no package', failure: game.failure }]
  if (!devkits.list)
    return [devkits.failure ? { t: 'devkit fails', failure: devkits.failure } : { t: 'waiting' }]
  if (devkits.list.length === 0) return [{ t: 'no devkit' }]
  if (devkit?.connection !== 'connected') return [{ t: 'deploy' }]
  if (!devkit.isAwake) return [{ t: 'deploy' }, { t: 'off', devkit }]
  return there.failure ? [{ t: 'deploy' }, { t: 'devkit fails', failure: there.failure }] : [{ t: 'deploy' }]
}
