/**
 * The content of the studio's files. Large files are never stored: their bytes are generated from a seed when they are
 * read, so a game of 80 GB needs neither disk space nor time at the start.
 */
import { createCipheriv, createHash } from 'node:crypto'
import { closeSync, openSync, readSync } from 'node:fs'

type Piece =
  | { kind: 'generated'; seed: string; from: number; bytes: number }
  | { kind: 'given'; data: Uint8Array; from: number; bytes: number }
  | { kind: 'stored'; path: string; from: number; bytes: number }

export interface Content {
  readonly bytes: number
  readonly pieces: readonly Piece[]
}

const CHUNK_BYTES = 1024 * 1024
const zeros = Buffer.alloc(CHUNK_BYTES + 16)

const joined = (pieces: readonly Piece[]): Content => ({
  bytes: pieces.reduce((sum, piece) => sum + piece.bytes, 0),
  pieces: pieces.filter((piece) => piece.bytes > 0),
})

/** Pseudo-random bytes, the same for the same seed. */
export const generated = (seed: string, bytes: number): Content =>
  joined([{ kind: 'generated', seed, from: 0, bytes }])

export function given(data: string | Uint8Array): Content {
  const bytes = typeof data === 'string' ? Buffer.from(data) : data
  return joined([{ kind: 'given', data: bytes, from: 0, bytes: bytes.length }])
}

/** A file on disk, such as a finished upload. */
export const stored = (path: string, bytes: number): Content =>
  joined([{ kind: 'stored', path, from: 0, bytes }])

export function slice({ pieces }: Content, start: number, end = Infinity): Content {
  const cut: Piece[] = []
  let at = 0
  for (const piece of pieces) {
    const from = Math.max(0, start - at)
    const to = Math.min(piece.bytes, end - at)
    if (to > from) cut.push({ ...piece, from: piece.from + from, bytes: to - from })
    at += piece.bytes
  }
  return joined(cut)
}

export const concat = (...parts: readonly Content[]): Content => joined(parts.flatMap((part) => part.pieces))

/** The same file with `bytes` different bytes at position `at`. The rest stays in place. */
export function changed(content: Content, { at, bytes }: { at: number; bytes: number }): Content {
  const other = generated(`change at ${at} of ${contentKey(content)}`, bytes)
  return slice(concat(slice(content, 0, at), other, slice(content, at + bytes)), 0, content.bytes)
}

/** The same file with new bytes inserted at position `at`. Everything after them moves. */
export function inserted(content: Content, { at, bytes }: { at: number; bytes: number }): Content {
  const added = generated(`insertion at ${at} of ${contentKey(content)}`, bytes)
  return concat(slice(content, 0, at), added, slice(content, at))
}

/** Contents that were made in the same way have the same key. */
export function contentKey({ pieces }: Content): string {
  const hash = createHash('sha256')
  for (const piece of pieces) {
    hash.update(`${piece.kind} ${piece.from} ${piece.bytes} `)
    if (piece.kind === 'given') hash.update(piece.data)
    else hash.update(piece.kind === 'generated' ? piece.seed : piece.path)
  }
  return hash.digest('hex')
}

export function* chunksOf(content: Content, start = 0, end = content.bytes): Generator<Uint8Array> {
  for (const piece of slice(content, start, end).pieces) yield* chunksOfPiece(piece)
}

/** Only for small files and tests. */
export const readAll = (content: Content): Buffer => Buffer.concat([...chunksOf(content)])

function* chunksOfPiece(piece: Piece): Generator<Uint8Array> {
  switch (piece.kind) {
    case 'given':
      yield piece.data.subarray(piece.from, piece.from + piece.bytes)
      return
    case 'generated':
      yield* keyStream(piece)
      return
    case 'stored':
      yield* fileChunks(piece)
  }
}

/** AES in counter mode can start at any position, and is Node's fastest source of random bytes. */
function* keyStream({ seed, from, bytes }: { seed: string; from: number; bytes: number }) {
  const key = createHash('sha256').update(seed).digest().subarray(0, 16)
  const counter = Buffer.alloc(16)
  counter.writeBigUInt64BE(BigInt(Math.floor(from / 16)), 8)
  const cipher = createCipheriv('aes-128-ctr', key, counter)
  cipher.update(zeros.subarray(0, from % 16))
  for (let left = bytes; left > 0; left -= CHUNK_BYTES) {
    yield cipher.update(zeros.subarray(0, Math.min(left, CHUNK_BYTES)))
  }
}

function* fileChunks({ path, from, bytes }: { path: string; from: number; bytes: number }) {
  const file = openSync(path, 'r')
  try {
    for (let done = 0; done < bytes; done += CHUNK_BYTES) {
      const chunk = Buffer.allocUnsafe(Math.min(CHUNK_BYTES, bytes - done))
      readSync(file, chunk, 0, chunk.length, from + done)
      yield chunk
    }
  } finally {
    closeSync(file)
  }
}
