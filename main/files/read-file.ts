/** Reading the hub's own files. Missing, unreadable and invalid are three answers: only the first may be filled with defaults. */
import { readFile } from 'node:fs/promises'

import { decode, describeMismatchPaths } from '../../shared/core/codec.ts'
import type { Codec } from '../../shared/core/codec.ts'
import { isLeft } from '../../shared/core/result.ts'

export type FileContent<T> =
  | { state: 'read'; value: T }
  | { state: 'missing' }
  /** Locked, without permission, or on a drive that has gone. */
  | { state: 'unreadable'; error: NodeJS.ErrnoException }
  /** Empty, cut off, not JSON, or not the expected record. Never holds the content itself. */
  | { state: 'invalid'; reason: string }

export async function readTextFile(
  file: string,
): Promise<Exclude<FileContent<string>, { state: 'invalid' }>> {
  try {
    return { state: 'read', value: await readFile(file, 'utf8') }
  } catch (thrown) {
    const error = thrown as NodeJS.ErrnoException
    return error.code === 'ENOENT' ? { state: 'missing' } : { state: 'unreadable', error }
  }
}

export async function readJsonFile<T>(file: string, codec: Codec<T>): Promise<FileContent<T>> {
  const content = await readTextFile(file)
  return content.state === 'read' ? parseJson(content.value, codec) : content
}

function parseJson<T>(text: string, codec: Codec<T>): FileContent<T> {
  let value: unknown
  try {
    value = JSON.parse(text)
  } catch {
    return { state: 'invalid', reason: text === '' ? 'The file is empty' : 'The file is not JSON' }
  }
  const decoded = decode(codec, value)
  return isLeft(decoded)
    ? { state: 'invalid', reason: describeMismatchPaths(decoded.left) }
    : { state: 'read', value: decoded.right }
}
