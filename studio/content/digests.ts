/**
 * The checksums of the studio's files, calculated at the first request and then cached: in memory, and for large files
 * also in the project's cache folder, because hashing 80 GB takes a while.
 */
import { createHash } from 'node:crypto'
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises'
import { availableParallelism } from 'node:os'
import { Worker } from 'node:worker_threads'
import { crc32 } from 'node:zlib'

import { chunksOf, contentKey } from './content.ts'
import type { Content } from './content.ts'

/** The checksums of a file's blocks, in order. A short last block is not padded. */
export interface BlockSums {
  blockSize: number
  length: number
  /** The CRC-32 of each block. It is fast to compare, and can be rolled along a file byte by byte. */
  weak: number[]
  /** The first 32 hexadecimal digits of each block's SHA-256. */
  strong: string[]
}

export type DigestTask = { content: Content; blockSize: number | null }

const SMALL_BYTES = 4 * 1024 * 1024
const cacheDir = new URL('../../.cache/studio/', import.meta.url)

/** SHA-256 of the whole content in lower-case hex. */
export const checksumOf = (content: Content): Promise<string> =>
  cachedDigest(content, null) as Promise<string>

export const blockSumsOf = (content: Content, blockSize: number): Promise<BlockSums> =>
  cachedDigest(content, blockSize) as Promise<BlockSums>

/** Calculates the checksums. Runs in this thread for small files, and in a worker for large ones. */
export function digest({ content, blockSize }: DigestTask): string | BlockSums {
  if (blockSize !== null) return sumBlocks(content, blockSize)
  const hash = createHash('sha256')
  for (const chunk of chunksOf(content)) hash.update(chunk)
  return hash.digest('hex')
}

function sumBlocks(content: Content, blockSize: number): BlockSums {
  const sums: BlockSums = { blockSize, length: content.bytes, weak: [], strong: [] }
  let weak = 0
  let strong = createHash('sha256')
  let filled = 0
  const endBlock = () => {
    sums.weak.push(weak)
    sums.strong.push(strong.digest('hex').slice(0, 32))
    weak = 0
    strong = createHash('sha256')
    filled = 0
  }
  for (const chunk of chunksOf(content)) {
    for (let at = 0; at < chunk.length;) {
      const part = chunk.subarray(at, at + blockSize - filled)
      weak = crc32(part, weak)
      strong.update(part)
      filled += part.length
      at += part.length
      if (filled === blockSize) endBlock()
    }
  }
  if (filled > 0) endBlock()
  return sums
}

const known = new WeakMap<Content, Map<number | null, Promise<string | BlockSums>>>()

function cachedDigest(content: Content, blockSize: number | null): Promise<string | BlockSums> {
  const results = known.get(content) ?? new Map<number | null, Promise<string | BlockSums>>()
  known.set(content, results)
  const task = { content, blockSize }
  const result =
    results.get(blockSize) ?? (content.bytes > SMALL_BYTES ? cached(task) : Promise.resolve(digest(task)))
  results.set(blockSize, result)
  return result
}

async function cached(task: DigestTask): Promise<string | BlockSums> {
  const isRepeatable = task.content.pieces.every((piece) => piece.kind !== 'stored')
  if (!isRepeatable) return inWorker(task)
  const file = new URL(`${contentKey(task.content)}-${task.blockSize ?? 'whole'}.json`, cacheDir)
  try {
    return JSON.parse(await readFile(file, 'utf8')) as string | BlockSums
  } catch {
    const result = await inWorker(task)
    await save(file, JSON.stringify(result))
    return result
  }
}

async function save(file: URL, text: string): Promise<void> {
  const unfinished = new URL(`${file.href}.${process.pid}.tmp`)
  await mkdir(cacheDir, { recursive: true })
  await writeFile(unfinished, text)
  await rename(unfinished, file)
}

let running = 0
const waiting: (() => void)[] = []

async function inWorker(task: DigestTask): Promise<string | BlockSums> {
  if (running >= availableParallelism()) await new Promise<void>((resolve) => waiting.push(resolve))
  running++
  try {
    return await new Promise((resolve, reject) => {
      const worker = new Worker(new URL('./digest-worker.ts', import.meta.url), { workerData: task })
      worker.once('message', resolve)
      worker.once('error', reject)
    })
  } finally {
    running--
    waiting.shift()?.()
  }
}
