/**
 * Stores one small record in one file. Loading and saving never throw: they return errors, and the caller decides what
 * a failure means.
 */
import path from 'node:path'
import { deserialize } from 'node:v8'

import type { Codec } from '../../shared/core/codec.ts'
import { makeDMLoadError, makeDMSyncError } from '../../shared/installers/store-errors.ts'
import type { DMLoadErrorRecord, DMSyncErrorRecord } from '../../shared/installers/store-errors.ts'
import { jsonPieces } from './json-pieces.ts'
import { readJsonFile } from './read-file.ts'
import type { JsonFileOptions } from './read-file.ts'
import { makeFileWriter } from './write-file.ts'
import type { FileContent, FileWriter, WriteOptions } from './write-file.ts'

/** Value and error are both null when the file is missing. */
export type LoadedFile<T> = { value: T; error: null } | { value: null; error: DMLoadErrorRecord | null }
export interface SyncResult {
  value: null
  error: DMSyncErrorRecord | null
}

const LOAD_FAULTS = {
  empty: 'emptyFile',
  'not JSON': 'formatError',
  'another record': 'decodeError',
} as const

export async function loadImpl<T>(
  file: string,
  codec: Codec<T>,
  options?: Pick<JsonFileOptions, 'patience'>,
): Promise<LoadedFile<T>> {
  // Older versions of the hub kept some of these files in a binary form.
  const content = await readJsonFile(file, codec, { ...options, readOlderForm: deserialize })
  switch (content.state) {
    case 'read':
      return { value: content.value, error: null }
    case 'missing':
      return { value: null, error: null }
    case 'invalid':
      return { value: null, error: makeDMLoadError(LOAD_FAULTS[content.fault]) }
    case 'unreadable': {
      const isRefused = content.error.code === 'EPERM' || content.error.code === 'EACCES'
      return { value: null, error: makeDMLoadError(isRefused ? 'cannotReadFile' : 'unknown') }
    }
  }
}

/** The file's path leads to a folder, or through a file. */
const NOT_A_FILE = new Set(['ENOENT', 'ENOTDIR', 'EISDIR', 'EEXIST', 'ENOTEMPTY'])

/** Resolves once this value, or a newer one for the same file, is on disk. */
export async function syncImpl(file: string, value: unknown, options?: WriteOptions): Promise<SyncResult> {
  try {
    await writeInTurn(path.resolve(file), jsonPieces(value), options)
    return { value: null, error: null }
  } catch (thrown) {
    const { code } = thrown as NodeJS.ErrnoException
    return {
      value: null,
      error: makeDMSyncError(NOT_A_FILE.has(code ?? '') ? 'notFile' : 'cannotWriteFile'),
    }
  }
}

/** Files that are being written now. Two callers that save the same file share its writer, so the newest value wins. */
const busyWriters = new Map<string, { writer: FileWriter; writes: number }>()

async function writeInTurn(file: string, content: FileContent, options?: WriteOptions): Promise<void> {
  const busy = busyWriters.get(file) ?? { writer: makeFileWriter(file, options), writes: 0 }
  busyWriters.set(file, busy)
  busy.writes += 1
  try {
    await busy.writer.write(content)
  } finally {
    busy.writes -= 1
    if (busy.writes === 0) busyWriters.delete(file)
  }
}
