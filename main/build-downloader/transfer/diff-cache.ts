/** Reads the differences between two builds that the backend has computed in advance. */
import type { DiffCache } from '../../../shared/api/build-info/records.ts'
import { sleep } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { combineURLPaths } from '../../../shared/text/urls.ts'
import { parseLargeJson } from '../../../shared/core/parse-json.ts'
import { BlockDiffManifestSpanSetHelper, BlockSpanFromDiffManifestSetCodec } from './block-spans.ts'
import type { BlockSpanSet } from './block-spans.ts'

const RETRY_MS = 1000
/** Enough for a file of 100 GB, even if every block is listed separately. */
const MOST_BYTES = 128 * 2 ** 20

export function createBaseURLRotator(baseURLs: readonly string[]) {
  const urls = [...baseURLs]
  return {
    get: (): string | undefined => urls[0],
    rotate: (): void => {
      const first = urls.shift()
      if (first !== undefined) urls.push(first)
    },
    size: (): number => baseURLs.length,
  }
}

export interface DiffCacheAccess {
  fetch: typeof globalThis.fetch
  clock: Clock
  signal: AbortSignal
  /** Longer replies are not read, and the file is compared on this machine instead. */
  mostBytes?: number
}

/**
 * Returns a function that looks up the differences of a file by its path. Null if there are none; the file is then
 * compared on this machine.
 */
export function makeDiffCacheReader({ baseUrls, diffCaches }: DiffCache, access: DiffCacheAccess) {
  const diffFiles = new Map<string, string>()
  for (const { filePath, diffFile } of diffCaches) {
    if (!diffFiles.has(filePath)) diffFiles.set(filePath, diffFile)
  }
  return async (filePath: string): Promise<BlockSpanSet | null> => {
    const diffFile = diffFiles.get(filePath)
    if (diffFile === undefined) return null
    const diff = await fetchDiffFile(baseUrls, diffFile, access)
    return BlockSpanFromDiffManifestSetCodec.is(diff)
      ? BlockDiffManifestSpanSetHelper.fromDiffCache(diff)
      : null
  }
}

async function fetchDiffFile(
  baseURLs: readonly string[],
  diffFile: string,
  { fetch, clock, signal, mostBytes = MOST_BYTES }: DiffCacheAccess,
): Promise<unknown> {
  const rotator = createBaseURLRotator(baseURLs)
  for (let attempt = 0; attempt <= rotator.size() && !signal.aborted; attempt++) {
    const baseURL = rotator.get()
    if (baseURL === undefined) return null
    const status = await tryFetch(() => fetch(combineURLPaths(baseURL, diffFile), { signal }), mostBytes)
    if (status.isOk) return status.body
    rotator.rotate()
    if (!status.isRefused) await sleep(RETRY_MS, clock, signal)
  }
  return null
}

type Attempt = { isOk: true; body: unknown } | { isOk: false; isRefused: boolean }

async function tryFetch(send: () => Promise<Response>, mostBytes: number): Promise<Attempt> {
  let response: Response
  let text: string | null
  try {
    response = await send()
    text = await readText(response, mostBytes)
  } catch {
    return { isOk: false, isRefused: false }
  }
  if (!response.ok) return { isOk: false, isRefused: response.status >= 400 && response.status < 500 }
  return { isOk: true, body: text === null ? null : await parseLargeJson(text).catch(() => null) }
}

/** Null for a text that is too long. */
async function readText({ body }: Response, mostBytes: number): Promise<string | null> {
  const pieces: Uint8Array[] = []
  let bytes = 0
  for await (const piece of body ?? []) {
    bytes += piece.length
    // Leaving the loop also cancels the reply.
    if (bytes > mostBytes) return null
    pieces.push(piece)
  }
  return Buffer.concat(pieces).toString('utf8')
}
