/** Compares finished files with the manifest's checksums, beside the transfers, and brings them safely to disk. */
import { isLeft } from '../../../shared/core/result.ts'
import type { DataSourceV2File } from '../../../shared/installers/data-source.ts'
import type { Checksum, Checksums } from './checksums.ts'

export type FileCheck =
  /** `changedMs` tells whether anybody has changed the file since. */
  { is: 'right'; changedMs: number } | { is: 'wrong' } | { is: 'unreadable'; code: string }

interface CheckRequest {
  /** Absolute. */
  file: string
  sourceFile: Pick<DataSourceV2File, 'filesize' | 'checksum'>
  /** Known when the file arrived in one unbroken stream. */
  digest?: string | undefined
  /** Known when the file was read while it came. */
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
  // What lies behind the file's end is cut off when it is committed.
  const found = await checksums.digest(file, { lengthBytes: filesize, isFlushed: true, signal })
  if (isLeft(found)) return explain(found.left.code)
  const { changedMs } = found.right
  const isRight = found.right.bytes === filesize && found.right.digest === checksum
  return isRight ? { is: 'right', changedMs } : WRONG
}

const WRONG: FileCheck = { is: 'wrong' }

const explain = (code: string): FileCheck => (code === 'ENOENT' ? WRONG : { is: 'unreadable', code })
