/**
 * Reads the hub's own files. Missing, unreadable and invalid files are told apart, because only a missing file may be
 * replaced by defaults.
 */
import { readFile } from 'node:fs/promises'

import { sleep } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import { decode, describeMismatchPaths } from '../../shared/core/codec.ts'
import type { Codec } from '../../shared/core/codec.ts'
import { isLeft } from '../../shared/core/result.ts'
import { isLargeText, parseLargeJson } from '../../shared/core/parse-json.ts'

type Unread =
  | { state: 'missing' }
  /** The file is locked, the hub lacks permission, or the drive is gone. */
  | { state: 'unreadable'; error: NodeJS.ErrnoException }

interface Invalid {
  state: 'invalid'
  fault: 'empty' | 'not JSON' | 'another record'
  /** Names the fields that don't match, but never their values. */
  reason: string
}

export type ReadResult<T> = { state: 'read'; value: T } | Unread | Invalid

type Bytes = { state: 'read'; value: Buffer } | Unread

async function readBytes(file: string): Promise<Bytes> {
  try {
    return { state: 'read', value: await readFile(file) }
  } catch (thrown) {
    const error = thrown as NodeJS.ErrnoException
    return error.code === 'ENOENT' ? { state: 'missing' } : { state: 'unreadable', error }
  }
}

const LOCKED_RETRIES_MS = [50, 200, 500]

async function readPatiently(file: string, clock: Clock): Promise<Bytes> {
  for (const pauseMs of LOCKED_RETRIES_MS) {
    const content = await readBytes(file)
    if (content.state !== 'unreadable') return content
    await sleep(pauseMs, clock)
  }
  return readBytes(file)
}

export async function readTextFile(file: string): Promise<{ state: 'read'; value: string } | Unread> {
  const content = await readBytes(file)
  return content.state === 'read' ? { state: 'read', value: content.value.toString('utf8') } : content
}

export interface JsonFileOptions {
  /** When given, a locked file is retried for a moment, since a virus scanner or a backup may hold it. */
  patience?: Clock | undefined
  /**
   * Reads files that older hubs wrote in another format. Called when the file isn't JSON, and throws if it can't read
   * it either.
   */
  readOlderForm?: (bytes: Buffer) => unknown
}

export async function readJsonFile<T>(
  file: string,
  codec: Codec<T>,
  { patience, readOlderForm }: JsonFileOptions = {},
): Promise<ReadResult<T>> {
  const content = await (patience ? readPatiently(file, patience) : readBytes(file))
  if (content.state !== 'read') return content
  if (content.value.length === 0) return { state: 'invalid', fault: 'empty', reason: 'The file is empty' }
  const parsed =
    (await parse(content.value)) ?? (readOlderForm ? attempt(readOlderForm, content.value) : null)
  if (!parsed) return { state: 'invalid', fault: 'not JSON', reason: 'The file is not JSON' }
  const decoded = decode(codec, parsed.value)
  return isLeft(decoded)
    ? { state: 'invalid', fault: 'another record', reason: describeMismatchPaths(decoded.left) }
    : { state: 'read', value: decoded.right }
}

// Both return the value in an object, because the value itself may be null, and null means a failure.

async function parse(content: Buffer): Promise<{ value: unknown } | null> {
  const text = content.toString('utf8')
  return isLargeText(text) ? parseLargeJson(text).then(wrap, () => null) : attempt(JSON.parse, text)
}

function attempt<Content>(read: (content: Content) => unknown, content: Content): { value: unknown } | null {
  try {
    return { value: read(content) }
  } catch {
    return null
  }
}

const wrap = (value: unknown) => ({ value })
