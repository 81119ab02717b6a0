/**
 * The single-file store: one small record in one file, loaded and saved as a whole. Nothing here throws;
 * the callers decide what a failure means.
 */
import { readFile } from 'node:fs/promises'
import path from 'node:path'
import { deserialize } from 'node:v8'

import type { Codec } from '../../shared/core/codec.ts'
import { makeDMLoadError, makeDMSyncError } from '../../shared/installers/store-errors.ts'
import type { DMLoadErrorRecord, DMSyncErrorRecord } from '../../shared/installers/store-errors.ts'
import { jsonPieces } from './json-pieces.ts'
import { isLargeText, parseLargeJson } from './parse-json.ts'
import { makeFileWriter } from './write-file.ts'
import type { FileContent, FileWriter } from './write-file.ts'

/** A file that is missing gives neither value nor error. */
export type LoadResult<T> = { value: T; error: null } | { value: null; error: DMLoadErrorRecord | null }
export interface SyncResult {
  value: null
  error: DMSyncErrorRecord | null
}

const loadFailure = (type: Parameters<typeof makeDMLoadError>[0]) => ({
  value: null,
  error: makeDMLoadError(type),
})

export async function loadImpl<T>(file: string, codec: Codec<T>): Promise<LoadResult<T>> {
  let content: Buffer
  try {
    content = await readFile(file)
  } catch (thrown) {
    const { code } = thrown as NodeJS.ErrnoException
    if (code === 'ENOENT') return { value: null, error: null }
    return loadFailure(code === 'EPERM' || code === 'EACCES' ? 'cannotReadFile' : 'unknown')
  }
  if (content.length === 0) return loadFailure('emptyFile')
  const parsed = (await parseJson(content)) ?? parseBinary(content)
  if (!parsed) return loadFailure('formatError')
  return codec.is(parsed.value) ? { value: parsed.value, error: null } : loadFailure('decodeError')
}

// Both give the value in a record of its own, since the value may be null.

async function parseJson(content: Buffer): Promise<{ value: unknown } | null> {
  try {
    const text = content.toString('utf8')
    return { value: isLargeText(text) ? await parseLargeJson(text) : JSON.parse(text) }
  } catch {
    return null
  }
}

/** The form in which older versions of the hub kept some of these files. */
function parseBinary(content: Buffer): { value: unknown } | null {
  try {
    return { value: deserialize(content) }
  } catch {
    return null
  }
}

/** Something that is no folder, or no file, stands where the file should be. */
const NOT_A_FILE = new Set(['ENOENT', 'ENOTDIR', 'EISDIR', 'EEXIST', 'ENOTEMPTY'])

/** Resolves once this value, or a newer one given for the same file, is safely on disk. */
export async function syncImpl(file: string, value: unknown): Promise<SyncResult> {
  try {
    await writeInTurn(path.resolve(file), jsonPieces(value))
    return { value: null, error: null }
  } catch (thrown) {
    const { code } = thrown as NodeJS.ErrnoException
    return {
      value: null,
      error: makeDMSyncError(NOT_A_FILE.has(code ?? '') ? 'notFile' : 'cannotWriteFile'),
    }
  }
}

/** Files that are being written now. Two callers that save one file share its writer, so the newest wins. */
const busyWriters = new Map<string, { writer: FileWriter; writes: number }>()

async function writeInTurn(file: string, content: FileContent): Promise<void> {
  const busy = busyWriters.get(file) ?? { writer: makeFileWriter(file), writes: 0 }
  busyWriters.set(file, busy)
  busy.writes += 1
  try {
    await busy.writer.write(content)
  } finally {
    busy.writes -= 1
    if (busy.writes === 0) busyWriters.delete(file)
  }
}
