/**
 * Reading the hub's own files. Missing, unreadable and invalid are three answers: only a missing file may be filled
 * with defaults.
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
  /** Locked, without permission, or on a drive that has gone. */
  | { state: 'unreadable'; error: NodeJS.ErrnoException }

interface Invalid {
  state: 'invalid'
  fault: 'empty' | 'not JSON' | 'another record'
  /** Names the places that do not match, never what the file holds. */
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
  /** Waits a little for a locked file: a virus scanner or a backup holds it for a moment. */
  patience?: Clock | undefined
  /** Reads what is no JSON, for files that older hubs wrote in another form. Throws for what it cannot read either. */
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

// Both give the value in a record of its own, since the value may be null.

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
