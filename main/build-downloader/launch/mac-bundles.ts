/** On macOS a game is an application bundle, which a build may ship inside a zip archive or a disk image. */
import { readdir } from 'node:fs/promises'
import path from 'node:path'

import { isLeft } from '../../../shared/core/result.ts'
import { log } from '../log.ts'
import { runToEnd } from '../../processes/run.ts'
import { resolveInside } from '../../files/inside.ts'

/** Gives a tool's output, whatever its exit code. */
export type RunMacTool = (command: string, args: readonly string[]) => Promise<string>

export const runMacTool: RunMacTool = async (command, args) => {
  const ended = await runToEnd(command, args)
  if (isLeft(ended)) throw new Error(ended.left.message)
  return ended.right.output
}

const isBundle = (name: string) => name.endsWith('.app')

async function findBundleIn(folder: string): Promise<string | null> {
  return (await readdir(folder)).find(isBundle) ?? null
}

/** The first bundle at any depth, in the order of the folders' entries. */
async function searchBundle(folder: string): Promise<string | null> {
  for (const entry of await readdir(folder, { withFileTypes: true })) {
    const place = path.join(folder, entry.name)
    if (isBundle(entry.name)) return place
    const found = entry.isDirectory() ? await searchBundle(place) : null
    if (found) return found
  }
  return null
}

async function extractZipOnMac(archive: string, run: RunMacTool): Promise<string | null> {
  const folder = path.dirname(archive)
  await run('ditto', ['-x', '-k', archive, folder])
  return findBundleIn(folder)
}

async function extractDmgOnMac(image: string, run: RunMacTool): Promise<string | null> {
  const folder = path.dirname(image)
  const output = await run('hdiutil', ['attach', '-nobrowse', '-noautoopen', image])
  const mountPoint = output.trimEnd().split('\t').at(-1)?.trim()
  if (!mountPoint) return null
  try {
    const bundle = await searchBundle(mountPoint)
    if (!bundle) return null
    await run('cp', ['-R', bundle, folder])
  } finally {
    await run('hdiutil', ['detach', mountPoint])
  }
  return findBundleIn(folder)
}

const EXTRACTIONS = [
  { ending: '.zip', name: 'extractZipOnMac', extract: extractZipOnMac },
  { ending: '.dmg', name: 'extractDmgOnMac', extract: extractDmgOnMac },
]

/** The entry point of the build's bundle, extracted when need be. Without a bundle it stays what it was. */
export async function findMacEntryPoint(
  appDirectory: string,
  entryPoint: string,
  run: RunMacTool = runMacTool,
): Promise<string> {
  const known = await findBundleIn(appDirectory).catch(() => null)
  if (known) return known
  const archive = resolveInside(appDirectory, entryPoint)
  const extraction = EXTRACTIONS.find(({ ending }) => entryPoint.endsWith(ending))
  if (!archive || !extraction) return entryPoint
  const dirname = path.dirname(entryPoint)
  try {
    const bundle = await extraction.extract(archive, run)
    return bundle ? path.join(dirname, bundle) : entryPoint
  } catch (error) {
    const message = { error, entryPoint, dirname }
    log.error(extraction.name, message)
    return entryPoint
  }
}
