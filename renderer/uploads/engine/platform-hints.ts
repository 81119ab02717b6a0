/** Finds out for which platforms a folder can be uploaded, and which executable starts the game on each. */
import type { GamePlatformName } from '../../../shared/api/builds/build-target.ts'
import type { Platform } from '../../../shared/api/builds/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { PlatformExtensionPairsHelper } from '../../../shared/installers/platform-extensions.ts'
import type { PlatformHints } from '../../../shared/installers/upload-records.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { commonUploadManagerProxy } from '../../foundation/proxies/proxies.ts'

export type PlatformHint = PlatformHints['hints'][number]
export interface PlatformPair {
  hint: PlatformHint
  platform: Platform
}

const report = reportTo('[uploads] / platformHints')

type Answer = Awaited<ReturnType<typeof commonUploadManagerProxy.grabQueryPlatformHints>>

/** Searches the folder. Resolves to null when cancelled. */
export function queryPlatformHints(dirPath: string): { promise: Promise<Answer>; cancel(): void } {
  const queryId = commonUploadManagerProxy.initiateQueryPlatformHints({ dirPath })
  async function grab(): Promise<Answer> {
    const answer = await commonUploadManagerProxy.grabQueryPlatformHints(await queryId)
    if (answer && isLeft(answer)) report(answer.left)
    else if (answer && answer.right.errors.length > 0) report(answer.right.errors)
    return answer
  }
  return {
    promise: grab(),
    cancel: () => void queryId.then(commonUploadManagerProxy.cancelQueryPlatformHint),
  }
}

/** Null when nothing in the folder runs on the track's platform. */
export function matchChannelWithPlatformHints(
  hints: readonly PlatformHint[],
  track: { platform_id: number },
  platforms: readonly Platform[],
): PlatformPair | null {
  const platform = platforms.find(({ id }) => id === track.platform_id)
  const hint = hints.find(({ platform: name }) => name === platform?.name)
  return platform && hint ? { platform, hint } : null
}

/** Keeps the order of the hints. A platform with several architectures gives one pair for each. */
export const pairHintsToPlatforms = (
  hints: readonly PlatformHint[],
  platforms: readonly Platform[],
): PlatformPair[] =>
  hints.flatMap((hint) =>
    platforms.filter(({ name }) => name === hint.platform).map((platform) => ({ hint, platform })),
  )

/** Prefers the game to its server, which is rarely what a member wants to upload. */
export const choosePlatform = (pairs: readonly PlatformPair[]): PlatformPair | null => {
  const withFiles = pairs.filter(({ hint }) => hint.filePaths.length > 0)
  return withFiles.find(({ hint }) => !hint.platform.endsWith('-server')) ?? withFiles[0] ?? pairs[0] ?? null
}

/** Linux executables need no file extension. */
const isPlatformEntryPointPathValid = (entryPoint: string, platform: GamePlatformName): boolean =>
  platform === 'linux' ||
  platform === 'linux-server' ||
  PlatformExtensionPairsHelper.matchFilePathToPlatform(entryPoint, platform)

export const canStartOn = async (
  platform: GamePlatformName,
  build: { gameArchivePath: string; entryPoint: string },
): Promise<boolean> =>
  isPlatformEntryPointPathValid(build.entryPoint, platform) &&
  commonUploadManagerProxy.isPlatformEntryPointExist(build)
