/**
 * Compares finished files with the manifest's checksums while others are still being transferred, and makes sure that
 * their bytes survive a power failure.
 */
import { isLeft } from '../../../shared/core/result.ts'
import type { DataSourceV2File } from '../../../shared/installers/data-source.ts'
import type { Checksum, Checksums } from './checksums.ts'

export type FileCheck =
  /** `changedMs` shows later whether the file was changed after the check. */
  { is: 'right'; changedMs: number } | { is: 'wrong' } | { is: 'unreadable'; code: string }

interface CheckRequest {
  /** Absolute. */
  file: string
  sourceFile: Pick<DataSourceV2File, 'filesize' | 'checksum'>
  /** The SHA-256 of what was downloaded, if the file arrived in a single request. */
  digest?: string | undefined
  /** The right checksum, if it was already computed during the download. */
  followed: Checksum | null
  checksums: Checksums
  signal: AbortSignal
}

export async function checkFile({
  file,
  sourceFile,
  digest,
  followed,
  checksums,
  signal,
}: CheckRequest): Promise<FileCheck> {
  const { filesize, checksum } = sourceFile
  if (digest !== undefined) {
    if (digest !== checksum) return WRONG
    const flushed = await checksums.flush(file)
    return isLeft(flushed) ? explain(flushed.left.code) : { is: 'right', ...flushed.right }
  }
  if (followed) return { is: 'right', changedMs: followed.changedMs }
  // Bytes beyond the file's size do not count: they are cut off when the file is committed.
  const found = await checksums.digest(file, { lengthBytes: filesize, isFlushed: true, signal })
  if (isLeft(found)) return explain(found.left.code)
  const { changedMs } = found.right
  const isRight = found.right.bytes === filesize && found.right.digest === checksum
  return isRight ? { is: 'right', changedMs } : WRONG
}

const WRONG: FileCheck = { is: 'wrong' }

const explain = (code: string): FileCheck => (code === 'ENOENT' ? WRONG : { is: 'unreadable', code })
