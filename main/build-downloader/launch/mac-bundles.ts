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

/** In the folder of the build. Nothing else is ever put there, so it goes and changes as a whole. */
const UNPACKED_FOLDER = 'kelvo-hub-unpacked'

/** Gives a tool's output. Rejects when the tool fails: half an application must not pass for a whole one. */
export type RunMacTool = (command: string, args: readonly string[]) => Promise<string>

export const runMacTool: RunMacTool = async (command, args) => {
  const ended = await runToEnd(command, args)
  if (isLeft(ended)) throw new Error(ended.left.message)
  const { code, output, errorOutput } = ended.right
  if (code !== 0) throw new Error(`${command} has ended with ${code}: ${errorOutput.slice(-500)}`)
  return output
}

const isBundle = (name: string) => name.endsWith('.app')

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
    // A volume that stays mounted does no harm.
    await run('hdiutil', ['detach', mountPoint]).catch(() => {})
  }
}

const EXTRACTIONS = [
  { ending: '.zip', name: 'extractZipOnMac', extract: extractZipOnMac },
  { ending: '.dmg', name: 'extractDmgOnMac', extract: extractDmgOnMac },
]

const UnpackedCodec = record({ archive: text, bundle: text }, 'Unpacked')

/** Tells one archive from the next. Its digest would do so too, but of tens of gigabytes it takes minutes. */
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

/** The path of the bundle in the archive, unpacked again when another archive has come. Null when there is none. */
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

/** A second start of the same build waits for its bundle. */
const unpackInTurn = inTurn()

export interface MacBuild {
  appDirectory: string
  entryPoint: string
  /**
   * Whether the build itself brings the bundle of that name in its folder. Earlier hubs have unpacked others beside
   * their archives, which no update changes. Of smart builds only their tool knows the files: one that names an
   * archive means what is in there.
   */
  ships?(bundle: string): boolean
}

/** The entry point of the build's bundle, extracted when need be. Without a bundle it stays what it was. */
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

/** For a removal that leaves the folder of the build, in which the member keeps other things. */
export async function removeUnpackedBundle(appDirectory: string): Promise<void> {
  const unpacked = path.join(appDirectory, UNPACKED_FOLDER)
  for (const folder of [unpacked, `${unpacked}.part`]) await rm(folder, { recursive: true, force: true })
}
