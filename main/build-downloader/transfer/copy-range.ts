import { open } from 'node:fs/promises'
import type { FileHandle } from 'node:fs/promises'

import { makeRangeWriter } from './write-range.ts'

const PIECE_BYTES = 2 ** 20

export interface CopyRange {
  from: { file: string; offset: number }
  /** The file must exist. Bytes outside the range stay unchanged. */
  to: { file: string; offset: number }
  lengthBytes: number
  signal: AbortSignal
  onStored?: (bytes: number) => void
}

export type CopyEnd =
  /** `bytes` is less than requested if the source is too short. */
  | { end: 'copied'; bytes: number }
  | { end: 'stopped' }
  | { end: 'unreadable'; error: unknown }
  | { end: 'unwritable'; error: unknown }

export async function copyRange(copy: CopyRange): Promise<CopyEnd> {
  const source = await openFile(copy.from.file, 'r')
  if ('error' in source) return { end: 'unreadable', error: source.error }
  try {
    const destination = await openFile(copy.to.file, 'r+')
    if ('error' in destination) return { end: 'unwritable', error: destination.error }
    try {
      return await copyBetween(source.handle, destination.handle, copy)
    } finally {
      await destination.handle.close()
    }
  } finally {
    await source.handle.close()
  }
}

async function openFile(file: string, flags: string): Promise<{ handle: FileHandle } | { error: unknown }> {
  try {
    return { handle: await open(file, flags) }
  } catch (error) {
    return { error }
  }
}

async function copyBetween(
  source: FileHandle,
  destination: FileHandle,
  { from, to, lengthBytes, signal, onStored }: CopyRange,
): Promise<CopyEnd> {
  const writer = makeRangeWriter({ handle: destination, position: to.offset, ...(onStored && { onStored }) })
  let bytes = 0
  while (bytes < lengthBytes) {
    if (signal.aborted) {
      await writer.end().catch(() => {})
      return { end: 'stopped' }
    }
    const buffer = Buffer.allocUnsafe(Math.min(PIECE_BYTES, lengthBytes - bytes))
    let read: number
    try {
      read = (await source.read(buffer, 0, buffer.length, from.offset + bytes)).bytesRead
    } catch (error) {
      await writer.end().catch(() => {})
      return { end: 'unreadable', error }
    }
    if (read === 0) break
    bytes += read
    try {
      await writer.write(read === buffer.length ? buffer : buffer.subarray(0, read))
    } catch (error) {
      return { end: 'unwritable', error }
    }
  }
  try {
    await writer.end()
    return { end: 'copied', bytes }
  } catch (error) {
    return { end: 'unwritable', error }
  }
}
