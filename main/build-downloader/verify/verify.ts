/** Compares an installed build with its manifest: the size and the SHA-256 of every file. */
import { availableParallelism } from 'node:os'

import type { BuildInfoBaseFile, BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import type { VerificationStatusUpdate } from '../../../shared/installers/verification.ts'
import { lookInside } from '../transfer/bounded-files.ts'
import { lastChangeOf } from '../transfer/checksums.ts'
import type { Checksums } from '../transfer/checksums.ts'
import { resolveInside } from '../../files/inside.ts'

const UNIT_BYTES = 65_536

export type VerificationSummary = { verified: true } | { verified: false; progress: ProgressRecord }

export class VerificationController extends BaseAppEvent<{
  update: VerificationStatusUpdate
  finished: VerificationSummary
  error: unknown
}> {}

export interface VerificationResult {
  error: unknown
  verified: boolean
  /** Marks the build as broken. Null if nothing is wrong, or if the verification has failed. */
  progress: ProgressRecord | null
  brokenFilePaths: Set<string>
  /** For the log: the expected and the actual size or checksum of each broken file. */
  expectedActualFileSize: Set<string>
}

export interface Verification {
  controller: VerificationController
  control: Control
  manifest: BuildInfoManifest
  /** Reads several files at the same time, in worker threads. */
  checksums: Checksums
}

const wholeUnits = (bytes: number): number => Math.floor(bytes / UNIT_BYTES)
const describe = (expected: string | number, actual: string | number): string =>
  `{ "expected": ${expected}, "actual": ${actual} }`

export async function verify(verification: Verification): Promise<VerificationResult> {
  const { controller, manifest } = verification
  let findings: readonly Finding[]
  try {
    findings = await checkFiles(verification)
  } catch (error) {
    controller.emit('error', error)
    return {
      error,
      verified: false,
      progress: null,
      brokenFilePaths: new Set(),
      expectedActualFileSize: new Set(),
    }
  }
  const faults = findings.filter((finding) => typeof finding === 'string')
  const brokenFilePaths = new Set(
    manifest.files.filter((_file, at) => typeof findings[at] === 'string').map(({ path }) => path),
  )
  const verified = brokenFilePaths.size === 0
  const progress = verified
    ? null
    : withDates(makeBrokenProgress(manifest, brokenFilePaths), manifest, findings)
  controller.emit('finished', progress ? { verified: false, progress } : { verified: true })
  return {
    error: null,
    verified,
    progress,
    brokenFilePaths,
    expectedActualFileSize: new Set(faults),
  }
}

/** Either what is wrong with a file, or when a correct file was last changed. */
type Finding = string | number

/** Rejects if a file cannot be read. */
async function checkFiles(verification: Verification): Promise<Finding[]> {
  const { files } = verification.manifest
  const findings: Finding[] = []
  const stop = new AbortController()
  const count = makeCounter(verification)
  let next = 0

  async function checkInTurn(): Promise<void> {
    while (next < files.length && !stop.signal.aborted) {
      const at = next++
      findings[at] = await checkFile(verification, files[at]!, count, stop.signal)
    }
  }

  try {
    // Twice as many as there are workers, so that each of them always has a next file.
    await Promise.all(Array.from({ length: 2 * availableParallelism() }, checkInTurn))
    return findings
  } finally {
    stop.abort()
  }
}

type Count = (units: number) => void

function makeCounter({ controller, manifest }: Verification): Count {
  const total = manifest.files.reduce((sum, { filesize }) => sum + wholeUnits(filesize), 0)
  let checked = 0
  return (units) => {
    if (units === 0) return
    checked += units
    controller.emit('update', { checked, total })
  }
}

async function checkFile(
  { control, checksums }: Verification,
  file: BuildInfoBaseFile,
  count: Count,
  signal: AbortSignal,
): Promise<Finding> {
  const place = resolveInside(control.appDirectory, file.path)
  const found = place ? await lookInside(control.appDirectory, place) : null
  // A folder or a link in the file's place may happen to have the same size.
  if (!place || !found?.isFile() || found.size !== file.filesize) {
    count(wholeUnits(file.filesize))
    return describe(file.filesize, found?.isFile() ? found.size : '"not-exist"')
  }
  let units = 0
  const onBytes = (bytes: number) => {
    const read = Math.ceil(bytes / UNIT_BYTES)
    count(read - units)
    units = read
  }
  const read = await checksums.digest(place, { onBytes, signal })
  if (isLeft(read)) throw new Error(`${file.path} cannot be read (${read.left.code})`)
  count(1)
  return read.right.digest === file.checksum
    ? lastChangeOf(found)
    : describe(file.checksum, read.right.digest)
}

/** Adds when the correct files were last changed, so that a repair need not read them again. */
function withDates(
  progress: ProgressRecord,
  { files }: BuildInfoManifest,
  findings: readonly Finding[],
): ProgressRecord {
  for (const [at, { path }] of files.entries()) {
    const finding = findings[at]
    if (typeof finding === 'number') progress.files[path]!.rightSinceMs = finding
  }
  return progress
}

/** Returns a record that marks the build as broken, and these files as those to repair. */
export function makeBrokenProgress(
  { buildId, displayVersion, files }: BuildInfoManifest,
  brokenFilePaths: ReadonlySet<string>,
): ProgressRecord {
  const entries = files.map(({ path }) => {
    const isBroken = brokenFilePaths.has(path)
    return [path, { committed: !isBroken, blocks: {}, isDelta: isBroken }]
  })
  return {
    buildId,
    appVersion: displayVersion,
    status: 'broken',
    files: Object.fromEntries(entries),
    obsoleteFiles: {},
  }
}
