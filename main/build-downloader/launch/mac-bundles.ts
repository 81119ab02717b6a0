/** On macOS a game is an application bundle, which a build may ship inside a zip archive or a disk image. */
import { existsSync } from 'node:fs'
import { mkdir, readdir, rename, rm, stat } from 'node:fs/promises'
import path from 'node:path'

import { record, text } from '../../../shared/core/codec.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { downloadLog } from '../log.ts'
import { runToEnd } from '../../processes/run.ts'
import { resolveInside } from '../../files/inside.ts'
import { readJsonFile } from '../../files/read-file.ts'
import { writeFileSafely } from '../../files/write-file.ts'

/** In the folder of the build. It contains nothing else, so it is replaced and removed as a whole. */
const UNPACKED_FOLDER = 'kelvo-hub-unpacked'

/** Returns a tool's output. Rejects if the tool fails, because a partly unpacked application must not be used. */
export type RunMacTool = (command: string, args: readonly string[]) => Promise<string>

export const runMacTool: RunMacTool = async (command, args) => {
  const ended = await runToEnd(command, args)
  if (isLeft(ended)) throw new Error(ended.left.message)
  const { code, output, errorOutput } = ended.right
  if (code !== 0) throw new Error(`${command} has ended with ${code}: ${errorOutput.slice(-500)}`)
  return output
}

const isBundle = (name: string) => name.endsWith('.app')

/** Finds the first bundle at any depth, in the order of the folders' entries. */
async function searchBundle(folder: string): Promise<string | null> {
  for (const entry of await readdir(folder, { withFileTypes: true })) {
    const place = path.join(folder, entry.name)
    if (isBundle(entry.name)) return place
    const found = entry.isDirectory() ? await searchBundle(place) : null
    if (found) return found
  }
  return null
}

type Extract = (archive: string, folder: string, run: RunMacTool) => Promise<unknown>

const extractZipOnMac: Extract = (archive, folder, run) => run('ditto', ['-x', '-k', archive, folder])

const extractDmgOnMac: Extract = async (image, folder, run) => {
  const output = await run('hdiutil', ['attach', '-nobrowse', '-noautoopen', image])
  const mountPoint = output.trimEnd().split('\t').at(-1)?.trim()
  if (!mountPoint) return
  try {
    const bundle = await searchBundle(mountPoint)
    if (bundle) await run('cp', ['-R', bundle, folder])
  } finally {
    // It does no harm if the volume stays mounted.
    await run('hdiutil', ['detach', mountPoint]).catch(() => {})
  }
}

const EXTRACTIONS = [
  { ending: '.zip', name: 'extractZipOnMac', extract: extractZipOnMac },
  { ending: '.dmg', name: 'extractDmgOnMac', extract: extractDmgOnMac },
]

const UnpackedCodec = record({ archive: text, bundle: text }, 'Unpacked')

/**
 * Identifies an archive, so that a new one is noticed. A checksum would do so too, but takes minutes for tens of
 * gigabytes.
 */
async function identify(archive: string): Promise<string> {
  const { ino, mtimeMs, size } = await stat(archive)
  return [path.basename(archive), size, mtimeMs, ino].join(' ')
}

interface Unpacking {
  appDirectory: string
  archive: string
  extract: Extract
  run: RunMacTool
}

/**
 * Returns the path of the bundle in the archive, or null if there is none. Unpacks it only if the archive has changed.
 */
async function unpack({ appDirectory, archive, extract, run }: Unpacking): Promise<string | null> {
  const unpacked = path.join(appDirectory, UNPACKED_FOLDER)
  const coming = `${unpacked}.part`
  const noteIn = (folder: string) => path.join(folder, 'archive.json')
  const identity = await identify(archive)
  const known = await readJsonFile(noteIn(unpacked), UnpackedCodec)
  if (known.state === 'read' && known.value.archive === identity) {
    const bundle = resolveInside(unpacked, known.value.bundle)
    if (bundle && existsSync(bundle)) return bundle
  }
  await removeUnpackedBundle(appDirectory)
  try {
    await mkdir(coming)
    await extract(archive, coming, run)
    const found = await searchBundle(coming)
    if (!found) return null
    const bundle = path.relative(coming, found)
    await writeFileSafely(noteIn(coming), JSON.stringify({ archive: identity, bundle }))
    await rename(coming, unpacked)
    return path.join(unpacked, bundle)
  } finally {
    await rm(coming, { recursive: true, force: true })
  }
}

/** If a build is started twice, the second start waits until its bundle is unpacked. */
const unpackInTurn = inTurn()

export interface MacBuild {
  appDirectory: string
  entryPoint: string
  /**
   * True if the bundle is one of the build's own files. Earlier versions of the hub have unpacked others beside their
   * archives, and updates do not change those. Undefined for smart builds, whose files only their tool knows: if their
   * entry point is an archive, existing bundles are ignored.
   */
  ships?(bundle: string): boolean
}

/**
 * Returns the bundle that has to be started, and unpacks it if necessary. Without a bundle, returns the given entry
 * point.
 */
export async function findMacEntryPoint(
  { appDirectory, entryPoint, ships }: MacBuild,
  run: RunMacTool = runMacTool,
): Promise<string> {
  const extraction = EXTRACTIONS.find(({ ending }) => entryPoint.endsWith(ending))
  const isShipped = ships ?? (() => !extraction)
  const names = await readdir(appDirectory).catch(() => [])
  const bundles = names.filter((name) => isBundle(name) && isShipped(name))
  if (bundles.length > 0) return bundles.includes(entryPoint) ? entryPoint : bundles[0]!
  const archive = resolveInside(appDirectory, entryPoint)
  if (!archive || !extraction) return entryPoint
  const { extract, name } = extraction
  try {
    const bundle = await unpackInTurn(() => unpack({ appDirectory, archive, extract, run }))
    return bundle ? path.relative(appDirectory, bundle) : entryPoint
  } catch (error) {
    const message = { error, entryPoint, dirname: path.dirname(entryPoint) }
    downloadLog.error(name, message)
    return entryPoint
  }
}

/** For a removal that keeps the build's folder, because the member has other files in it. */
export async function removeUnpackedBundle(appDirectory: string): Promise<void> {
  const unpacked = path.join(appDirectory, UNPACKED_FOLDER)
  for (const folder of [unpacked, `${unpacked}.part`]) await rm(folder, { recursive: true, force: true })
}
