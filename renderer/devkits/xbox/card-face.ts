/**
 * Decides what a card shows about its build on the default devkit, from top to bottom. Depends only on its arguments.
 */
import type { XboxDevkit, XboxType } from './devkits.ts'

interface XboxCardKnown {
  /** The type of console that the build is for. */
  type: XboxType
  /** Undefined until the devkits are loaded. */
  devkits: readonly XboxDevkit[] | undefined
  /** The deploy of the build, if there is one. */
  deploy: { address: string; isQueued: boolean } | null
  /** Whether the game is running on the default devkit. */
  isRunning: boolean
  isStopping: boolean
}

export type XboxAct =
  | { t: 'waiting' }
  | { t: 'no devkit' }
  | { t: 'no default' }
  /** The following states have a default devkit of the build's type. */
  | { t: 'deploy'; devkit: XboxDevkit }
  | { t: 'deploying'; address: string; isQueued: boolean }
  | { t: 'running'; devkit: XboxDevkit }
  | { t: 'stopping'; devkit: XboxDevkit }

export const findDefaultXbox = (
  devkits: readonly XboxDevkit[] | undefined,
  type: XboxType,
): XboxDevkit | undefined => devkits?.find((devkit) => devkit.isDefault && devkit.type === type)

export function describeXboxCard(known: XboxCardKnown): XboxAct[] {
  const { type, devkits, deploy, isRunning, isStopping } = known
  const devkit = findDefaultXbox(devkits, type)
  const deploying: XboxAct[] = deploy ? [{ t: 'deploying', ...deploy }] : []
  if (devkit && isStopping) return [...deploying, { t: 'stopping', devkit }]
  if (devkit && isRunning) return [...deploying, { t: 'running', devkit }]
  if (deploy && !deploy.isQueued) return deploying
  if (!devkits) return [...deploying, { t: 'waiting' }]
  if (devkits.length === 0) return [...deploying, { t: 'no devkit' }]
  return [...deploying, devkit ? { t: 'deploy', devkit } : { t: 'no default' }]
}
