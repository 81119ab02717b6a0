/** Guesses from the programs in a build's folder for which platforms it is. */
import { stat } from 'node:fs/promises'
import path from 'node:path'

import type { GamePlatformName } from '../../../shared/api/builds/build-target.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { PlatformExtensionPairsHelper } from '../../../shared/installers/platform-extensions.ts'
import {
  PlatformHintsAbortedError,
  PlatformHintsDirQueryFailed,
  PlatformHintsNotDirectoryError,
  PlatformHintsStatQueryFailed,
} from '../../../shared/installers/upload-records.ts'
import type { PlatformHints, PlatformHintsError } from '../../../shared/installers/upload-records.ts'
import { resolveInside } from '../../files/inside.ts'
import { listFolder } from '../../files/list-folder.ts'

type Errors = PlatformHints['errors']

interface Found {
  programs: string[]
  errors: Errors
}

/** On macOS, an application is a folder. The programs inside it are never entry points. */
const isBundle = (name: string) => name.toLowerCase().endsWith('.app')

/** Follows links, because the chosen folder may be a link to the build. */
async function checkFolder(folder: string): Promise<PlatformHintsError | null> {
  try {
    return (await stat(folder)).isDirectory() ? null : PlatformHintsNotDirectoryError.make(folder)
  } catch {
    return PlatformHintsStatQueryFailed.make(folder)
  }
}

/** Adds the programs of the folder, and then those of its inner folders. Skips links. */
async function findPrograms(
  folder: string,
  signal: AbortSignal,
  found: Found,
): Promise<PlatformHintsError | null> {
  const entries = await listFolder(folder).catch(() => null)
  if (!entries) return PlatformHintsDirQueryFailed.make(folder)

  const innerFolders: string[] = []
  for (const entry of entries) {
    const place = path.join(folder, entry.name)
    const isProgram = entry.isFile() && PlatformExtensionPairsHelper.isFilePathSupported(place)
    if (isProgram || (entry.isDirectory() && isBundle(entry.name))) found.programs.push(place)
    else if (entry.isDirectory()) innerFolders.push(place)
  }
  for (const inner of innerFolders) {
    if (signal.aborted) break
    const error = await findPrograms(inner, signal, found)
    if (error) found.errors.push({ filePath: inner, error })
  }
  return signal.aborted ? PlatformHintsAbortedError.make(null) : null
}

const depthOf = (filePath: string) => filePath.split('/').length

/** A program near the top is more likely to start the game, so it comes first. */
export function sortIntoPlatforms(programs: readonly string[]): PlatformHints['hints'] {
  const byPlatform = new Map<GamePlatformName, string[]>()
  for (const program of programs) {
    for (const platform of PlatformExtensionPairsHelper.getMatchingPlatformOfFilePath(program)) {
      const filePaths = byPlatform.get(platform)
      if (filePaths) filePaths.push(program)
      else byPlatform.set(platform, [program])
    }
  }
  const hints = [...byPlatform].map(([platform, filePaths]) => ({
    platform,
    filePaths: filePaths.toSorted((a, b) => depthOf(a) - depthOf(b) || (a < b ? -1 : 1)),
  }))
  return hints.toSorted((a, b) => depthOf(a.filePaths[0]!) - depthOf(b.filePaths[0]!))
}

export async function queryPlatformHints(
  folder: string,
  signal: AbortSignal,
): Promise<Result<PlatformHintsError, PlatformHints>> {
  const { programs, errors }: Found = { programs: [], errors: [] }
  const problem = (await checkFolder(folder)) ?? (await findPrograms(folder, signal, { programs, errors }))
  if (problem) return left(problem)
  // These paths are sent to the studio and used on every system.
  const names = programs.map((place) => path.relative(folder, place).replaceAll(path.sep, '/'))
  return right({ errors, hints: sortIntoPlatforms(names) })
}

/** A bundle is a folder, so only its name is checked. */
export async function isPlatformEntryPointExist(build: {
  gameArchivePath: string
  entryPoint: string
}): Promise<boolean> {
  if (isBundle(build.entryPoint)) return true
  const file = resolveInside(build.gameArchivePath, build.entryPoint)
  if (!file) return false
  return stat(file).then(
    (facts) => facts.isFile(),
    () => false,
  )
}
