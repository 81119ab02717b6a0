/** The folder of an installed build, which also contains some of the member's own files. */
import { createHash } from 'node:crypto'
import {
  appendFile,
  mkdir,
  readdir,
  readFile,
  readlink,
  rename,
  rm,
  symlink,
  truncate,
  unlink,
  writeFile,
} from 'node:fs/promises'
import path from 'node:path'

import { decodeJson } from '../../../shared/core/codec.ts'
import { findLinkOnWay } from '../../../main/files/inside.ts'
import { ProgressLazyReconstrCodec } from '../../../shared/installers/progress.ts'
import { readAll } from '../../../studio/content/content.ts'
import { filesAndFoldersIn, filesIn } from '../../files-in.ts'
import { hasLinks } from '../../has-links.ts'
import type { Random } from '../../random.ts'
import type { Files } from './sample-builds.ts'

export interface GameFolder {
  readonly controlId: string
  appDirectory: string
  /** The text of each own file, by path. For a link, its target. */
  readonly ownFiles: Map<string, string>
}

/** Expects the hub to rename a file or folder that is not part of the build, but in the way of one of its files. */
function keepAside({ ownFiles }: GameFolder, file: string, inner: string, text: string): void {
  const isFree = (name: string) =>
    ![...ownFiles.keys()].some((own) => own === name || own.startsWith(`${name}/`))
  let name = `${file} (kept)`
  for (let count = 2; !isFree(name); count++) name = `${file} (kept ${count})`
  ownFiles.set(path.posix.join(name, inner), text)
}

/** If a build has a file where the member's files are in a folder, the hub renames that folder. */
export function keepFoldersAside({ ownFiles }: GameFolder, files: Files): void {
  for (const [own, text] of ownFiles) {
    const file = Object.keys(files).find((name) => own.startsWith(`${name}/`))
    if (file === undefined) continue
    ownFiles.delete(own)
    ownFiles.set(`${file} (kept)${own.slice(file.length)}`, text)
  }
}

export async function keepOwnFile({ appDirectory, ownFiles }: GameFolder, file: string): Promise<void> {
  const text = `mine: ${file}`
  await mkdir(path.dirname(path.join(appDirectory, file)), { recursive: true })
  await writeFile(path.join(appDirectory, file), text)
  ownFiles.set(file, text)
}

/** The paths of all files and empty folders. Those of folders end with "/". */
async function listAll(folder: string): Promise<string[]> {
  const [files, all] = [new Set(await filesIn(folder)), await filesAndFoldersIn(folder)]
  const paths = all.map((place) => (files.has(place) ? place : `${place}/`))
  return paths.filter(
    (place) => !place.endsWith('/') || !paths.some((other) => other.startsWith(place) && other !== place),
  )
}

/**
 * Lists everything that differs from the build and the member's own files. Without a build, only own files are
 * allowed.
 */
export async function findDifferences(folder: GameFolder, files: Files | null): Promise<string[]> {
  const { appDirectory, controlId, ownFiles } = folder
  const expected = new Map<string, Buffer>()
  for (const [file, content] of Object.entries(files ?? {})) expected.set(file, readAll(content))
  for (const [file, text] of ownFiles) expected.set(file, Buffer.from(text))
  // A temporary record may remain if the disk has refused a write. The next start removes it.
  const isRecord = (place: string) => files !== null && place.startsWith(`${controlId}.`)

  const found = new Set(await listAll(appDirectory))
  const differences = [...found]
    .filter((place) => !expected.has(place) && !isRecord(place))
    .map((place) => `${place} should not be there`)
  for (const [file, bytes] of expected) {
    if (!found.has(file)) differences.push(`${file} is missing`)
    else if (!(await readFileOrLink(path.join(appDirectory, file))).equals(bytes))
      differences.push(`${file} is wrong`)
  }
  return differences
}

const readFileOrLink = (place: string): Promise<Buffer> =>
  readlink(place).then(Buffer.from, () => readFile(place))

/**
 * Damages files like a power failure: an unfinished install may lose bytes that were written but not flushed to the
 * disk. Files that are recorded as complete keep all their bytes.
 */
export async function loseUnflushedBytes(
  { appDirectory, controlId }: GameFolder,
  random: Random,
): Promise<void> {
  const record = await readFile(path.join(appDirectory, `${controlId}.progress`), 'utf8').catch(() => '')
  const progress = decodeJson(ProgressLazyReconstrCodec, record)
  if (progress?.status !== 'installing' && progress?.status !== 'repairing') return
  for (const [filePath, file] of Object.entries(progress.files)) {
    if (file.committed || file.rightSinceMs || random.chance(50)) continue
    const places = [
      filePath,
      file.tempFileName,
      ...Object.values(file.blocks).map((block) => block.tempFileName),
    ]
    const place = path.join(appDirectory, random.pick(places) ?? filePath)
    const bytes = await readFile(place).catch(() => null)
    // The hub never writes behind a link that the member has created.
    if (!bytes || (await findLinkOnWay(appDirectory, place))) continue
    const from = random.between(0, bytes.length)
    await writeFile(place, random.chance(50) ? bytes.subarray(0, from) : bytes.fill(0, from))
  }
}

/**
 * Moves a folder of the build to another drive and replaces it by a link, as a member might do. Null if no folder
 * contains only files of the build, or if links cannot be created here.
 */
export async function linkFolder(
  { appDirectory, ownFiles }: GameFolder,
  drive: string,
): Promise<string | null> {
  if (!hasLinks) return null
  const entries = await readdir(appDirectory, { withFileTypes: true })
  const isOwn = (name: string) => [...ownFiles.keys()].some((file) => file.startsWith(`${name}/`))
  const name = entries.find((entry) => entry.isDirectory() && !isOwn(entry.name))?.name
  if (name === undefined) return null
  await rename(path.join(appDirectory, name), drive)
  await symlink(drive, path.join(appDirectory, name))
  return name
}

/** If the build has needed a folder in its place, the hub has renamed the link. */
export async function removeLink({ appDirectory }: GameFolder, name: string): Promise<void> {
  const kept = path.join(appDirectory, `${name} (kept)`)
  await unlink(kept).catch(() => unlink(path.join(appDirectory, name)))
}

/** The names and checksums of all files in a folder, to find out whether it was changed. */
export async function describeFolder(folder: string): Promise<string> {
  const files = (await listAll(folder)).toSorted()
  const contents = files.map(async (file) =>
    file.endsWith('/')
      ? file
      : `${file} ${createHash('sha256')
          .update(await readFile(path.join(folder, file)))
          .digest('hex')}`,
  )
  return (await Promise.all(contents)).join('\n')
}

type Damage = (file: string, bytes: Buffer) => Promise<unknown>

const DAMAGES: Record<string, Damage> = {
  'a changed byte': (file, bytes) => {
    bytes[bytes.length >> 1]! ^= 1
    return writeFile(file, bytes)
  },
  'a cut end': (file, bytes) => truncate(file, bytes.length >> 1),
  'surplus bytes': (file) => appendFile(file, 'surplus'),
  'a lost file': (file) => rm(file),
}

/** Anything that the member has put in the place of a file must be kept. */
const REPLACEMENTS: Record<string, (file: string) => Promise<{ inner: string; text: string }>> = {
  'a folder in its place': async (file) => {
    await mkdir(path.join(file, 'sub'), { recursive: true })
    await writeFile(path.join(file, 'sub/file'), 'not of the build')
    return { inner: 'sub/file', text: 'not of the build' }
  },
  ...(hasLinks && {
    'a link in its place': async (file: string) => {
      await symlink(path.dirname(file), file)
      return { inner: '', text: path.dirname(file) }
    },
  }),
}

/** Returns a description of the damage. */
export async function damageFiles(folder: GameFolder, files: Files, random: Random): Promise<string[]> {
  const candidates = Object.keys(files).filter((file) => files[file]!.bytes > 0)
  const chosen = new Set(Array.from({ length: random.between(1, 3) }, () => random.pick(candidates)))
  const told: string[] = []
  for (const file of chosen) {
    const kind = random.pick([...Object.keys(DAMAGES), ...Object.keys(REPLACEMENTS)])
    const place = path.join(folder.appDirectory, file)
    if (DAMAGES[kind]) {
      await DAMAGES[kind](place, await readFile(place))
    } else {
      await rm(place)
      const { inner, text } = await REPLACEMENTS[kind]!(place)
      keepAside(folder, file, inner, text)
    }
    told.push(`${file}: ${kind}`)
  }
  return told
}
