/**
 * Installs smart builds: downloads them into the cache, and copies them from there into the folder in which they are
 * played.
 */
import {
  chmod,
  copyFile,
  mkdir,
  readdir,
  readFile,
  rename,
  rm,
  rmdir,
  stat,
  statfs,
  writeFile,
} from 'node:fs/promises'
import { createWriteStream } from 'node:fs'
import path from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'

import { decodeJson } from '../../../shared/core/codec.ts'
import { call, checksumOfFile, ToolManifestCodec } from './backend.ts'
import type { Access, ToolFile, ToolManifest } from './backend.ts'
import type { ToolSession } from './session.ts'

export interface BuildPlace extends Access {
  namespace: string
  gameId: string
  buildId: string
  cacheDir: string
}

export interface StagePlace extends BuildPlace {
  stageDir: string
}

const IS_DAMAGED = 2
const IS_NO_STAGE = 15
const MUST_DOWNLOAD_AGAIN = 23

const routeOf = ({ namespace, gameId, buildId }: BuildPlace) =>
  `/build/namespaces/${namespace}/games/${gameId}/builds/${buildId}`

const cachedFile = ({ cacheDir }: { cacheDir: string }, { checksum }: ToolFile) =>
  path.join(cacheDir, 'files', checksum)
const cachedManifest = ({ cacheDir, buildId }: BuildPlace) => path.join(cacheDir, 'builds', `${buildId}.json`)
const stageRecord = (stageDir: string) => path.join(stageDir, '.stage.json')

async function readManifest(file: string): Promise<ToolManifest | null> {
  return decodeJson(ToolManifestCodec, await readFile(file, 'utf8').catch(() => ''))
}

async function fetchManifest(place: BuildPlace): Promise<ToolManifest> {
  const manifest = (await (await call(place, routeOf(place))).json()) as unknown
  if (!ToolManifestCodec.is(manifest)) throw new Error('The build has no manifest')
  return manifest
}

const bytesOf = (files: readonly ToolFile[]) => files.reduce((sum, file) => sum + file.filesize, 0)

async function missingIn(place: BuildPlace, { files }: ToolManifest): Promise<ToolFile[]> {
  const sizes = await Promise.all(
    files.map((file) =>
      stat(cachedFile(place, file)).then(
        ({ size }) => size,
        () => -1,
      ),
    ),
  )
  return files.filter((file, at) => sizes[at] !== file.filesize)
}

async function fetchIntoCache(place: BuildPlace, file: ToolFile): Promise<void> {
  const target = cachedFile(place, file)
  const beside = `${target}.${process.pid}`
  const reply = await call(place, `${routeOf(place)}/files/${file.id}`)
  await mkdir(path.dirname(target), { recursive: true })
  await pipeline(Readable.fromWeb(reply.body as never), createWriteStream(beside))
  if ((await checksumOfFile(beside)) !== file.checksum) throw new Error(`${file.path} arrived damaged`)
  await rename(beside, target)
}

export async function downloadInfo(place: BuildPlace, session: ToolSession): Promise<void> {
  const manifest = await fetchManifest(place)
  const { bavail, bsize } = await statfs(place.cacheDir)
  await session.tell({
    download_size: bytesOf(await missingIn(place, manifest)),
    build_size: bytesOf(manifest.files),
    free_space: bavail * bsize,
  })
}

export async function download(place: BuildPlace, session: ToolSession): Promise<void> {
  await session.tell({ operation_id: `operation-${process.pid}-${Date.now()}` })
  const manifest = await fetchManifest(place)
  const missing = await missingIn(place, manifest)
  const total_byte = bytesOf(missing)
  let current_byte = 0
  for (const [at, file] of missing.entries()) {
    await fetchIntoCache(place, file)
    current_byte += file.filesize
    const progress = { current: at + 1, total: missing.length, current_byte, total_byte }
    await session.tell({ ...progress, rate: current_byte, time_remaining: 0, status: 'downloading cache' })
    await session.fileDone()
  }
  await mkdir(path.dirname(cachedManifest(place)), { recursive: true })
  await writeFile(cachedManifest(place), JSON.stringify(manifest))
}

async function stageFile(place: StagePlace, file: ToolFile): Promise<void> {
  const target = path.join(place.stageDir, file.path)
  await mkdir(path.dirname(target), { recursive: true })
  await copyFile(cachedFile(place, file), target)
}

export async function stageInstall(place: StagePlace, session: ToolSession): Promise<void> {
  const manifest = await readManifest(cachedManifest(place))
  if (!manifest || (await missingIn(place, manifest)).length > 0) process.exit(MUST_DOWNLOAD_AGAIN)
  const paths = new Set(manifest.files.map((file) => file.path))
  const older = await readManifest(stageRecord(place.stageDir))
  const obsolete = (older?.files ?? []).filter((file) => !paths.has(file.path))
  const writeRecord = (files: ToolFile[]) =>
    writeFile(stageRecord(place.stageDir), JSON.stringify({ ...manifest, files }))
  await mkdir(place.stageDir, { recursive: true })
  // Written first, so that a later uninstall also finds the files of an interrupted staging.
  await writeRecord([...manifest.files, ...obsolete])
  const total = manifest.files.length
  for (const [at, file] of manifest.files.entries()) {
    process.stdout.write(`Remaining DB job: ${total - at}\r\n`)
    await stageFile(place, file)
    await session.tell({ current: at + 1, total, status: 'staging files' })
    await session.fileDone()
  }
  await removeFiles(place.stageDir, obsolete)
  // Manifests do not contain file permissions.
  await chmod(path.join(place.stageDir, manifest.default_launch_process.entry_point), 0o755)
  await writeRecord(manifest.files)
  await session.tell({ current: total, total, status: 'stage_finish' })
}

async function findDamage(place: StagePlace, session: ToolSession, status: string): Promise<ToolFile[]> {
  const manifest = await readManifest(stageRecord(place.stageDir))
  if (!manifest) process.exit(IS_NO_STAGE)
  const damaged: ToolFile[] = []
  for (const [at, file] of manifest.files.entries()) {
    const checksum = await checksumOfFile(path.join(place.stageDir, file.path))
    if (checksum !== file.checksum) damaged.push(file)
    await session.tell({ current: at + 1, total: manifest.files.length, status })
    await session.fileDone()
  }
  return damaged
}

export async function stageVerify(place: StagePlace, session: ToolSession): Promise<void> {
  if ((await findDamage(place, session, 'verifying')).length > 0) process.exit(IS_DAMAGED)
}

export async function stageRepair(place: StagePlace, session: ToolSession): Promise<void> {
  for (const file of await findDamage(place, session, 'repairing')) {
    if ((await checksumOfFile(cachedFile(place, file))) !== file.checksum) await fetchIntoCache(place, file)
    await stageFile(place, file)
  }
}

/** Keeps the member's own files and their folders. */
async function removeFiles(stageDir: string, files: readonly ToolFile[]): Promise<void> {
  for (const file of files) {
    let place = path.join(stageDir, file.path)
    await rm(place, { force: true })
    while ((place = path.dirname(place)) !== stageDir) if (!(await removeIfEmpty(place))) break
  }
}

const removeIfEmpty = (folder: string) =>
  rmdir(folder).then(
    () => true,
    () => false,
  )

export async function stageUninstall(stageDir: string): Promise<void> {
  const manifest = await readManifest(stageRecord(stageDir))
  await removeFiles(stageDir, manifest?.files ?? [])
  await rm(stageRecord(stageDir), { force: true })
  await removeIfEmpty(stageDir)
}

export async function purgeCache({ cacheDir, limit }: { cacheDir: string; limit: number }): Promise<void> {
  const folder = path.join(cacheDir, 'files')
  const names = await readdir(folder).catch(() => [])
  const files = await Promise.all(
    names.map(async (name) => ({
      file: path.join(folder, name),
      facts: await stat(path.join(folder, name)),
    })),
  )
  let size = files.reduce((sum, { facts }) => sum + facts.size, 0)
  for (const { file, facts } of files.toSorted((a, b) => a.facts.mtimeMs - b.facts.mtimeMs)) {
    if (size <= limit) return
    await rm(file)
    size -= facts.size
  }
}
