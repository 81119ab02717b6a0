/** The games on a devkit, and whether a build of this machine is one of them. */
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { Package } from '../../../shared/devkits/playstation/records.ts'
import type { PollAnswer } from '../kit/poll.ts'

export interface Titles {
  installed: PollAnswer<Package[]>
  running: PollAnswer<{ titleId: string; PID: string }[]>
}

export interface BuildOnDevkit {
  /** Null until the package has been read and the devkit has answered. */
  isInstalled: boolean | null
  /** Set if any build of the game is running. */
  processId: string | null
  /** Set if the devkit could not be asked. */
  failure: ErrorRecord | null
}

const isSamePackage = (one: Package, other: Package): boolean =>
  one.titleId === other.titleId && one.contentId === other.contentId && one.version === other.version

export function findBuild(build: Package | undefined, titles: Titles | undefined): BuildOnDevkit {
  if (!build || !titles) return { isInstalled: null, processId: null, failure: null }
  const { installed, running } = titles
  const game = isLeft(running) ? undefined : running.right.find(({ titleId }) => titleId === build.titleId)
  return {
    isInstalled: !isLeft(installed) && installed.right.some((other) => isSamePackage(other, build)),
    processId: game?.PID ?? null,
    failure: isLeft(installed) ? installed.left : null,
  }
}

/** False if the running games are not known. */
export const hasEnded = (titles: Titles | undefined, processId: string): boolean =>
  titles !== undefined &&
  !isLeft(titles.running) &&
  !titles.running.right.some(({ PID }) => PID === processId)
