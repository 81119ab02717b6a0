/** The hub's own update feed: a single manifest that names the newest installer. */
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import {
  CheckUpdate4xxError,
  CheckUpdate5xxError,
  CheckUpdateInvalidLatestManifestError,
  CheckUpdateNetworkError,
  CheckUpdateUnknownError,
  SelfUpdateURLInvalid,
} from '../../../shared/frame/updater/errors.ts'
import type { SelfUpdaterError } from '../../../shared/frame/updater/errors.ts'
import { LatestManifestCodec } from '../../../shared/frame/updater/manifest.ts'
import type { LatestManifest } from '../../../shared/frame/updater/manifest.ts'
import { combineURLPaths } from '../../../shared/text/urls.ts'
import type { Machine } from '../hub.ts'
import { describeThrown } from './describe-thrown.ts'

export const SelfUpdaterHelper = {
  is4xxError: (status: number): boolean => status >= 400 && status < 500,
  is5xxError: (status: number): boolean => status >= 500 && status < 600,
  isError: (status: number): boolean => status < 200 || status > 299,
}

export function makeFeedUrl(selfUpdateUrl: string, path: string): Result<SelfUpdaterError, string> {
  try {
    return right(combineURLPaths(selfUpdateUrl, path))
  } catch (thrown) {
    return left(SelfUpdateURLInvalid.make(describeThrown(thrown)))
  }
}

function refuseStatus(status: number): SelfUpdaterError | null {
  if (SelfUpdaterHelper.is4xxError(status)) return CheckUpdate4xxError.make(status)
  if (SelfUpdaterHelper.is5xxError(status)) return CheckUpdate5xxError.make(status)
  return SelfUpdaterHelper.isError(status) ? CheckUpdateUnknownError.make(null) : null
}

function readManifest(body: string): Result<SelfUpdaterError, LatestManifest> {
  let value: unknown
  try {
    value = JSON.parse(body)
  } catch (thrown) {
    return left(CheckUpdateInvalidLatestManifestError.make(describeThrown(thrown)))
  }
  return LatestManifestCodec.is(value)
    ? right(value)
    : left(CheckUpdateInvalidLatestManifestError.make(value))
}

/**
 * The start waits for this small file, so a server that never finishes its answer must not delay the member for long.
 */
const PATIENCE_MS = 20_000

export async function fetchLatestManifest(
  selfUpdateUrl: string,
  { clock, fetch }: Pick<Machine, 'clock' | 'fetch'>,
): Promise<Result<SelfUpdaterError, LatestManifest>> {
  const url = makeFeedUrl(selfUpdateUrl, 'latest.json')
  if (isLeft(url)) return url
  const patience = new AbortController()
  const stopTimer = clock.after(PATIENCE_MS, () => patience.abort(new Error('The answer took too long')))
  try {
    const reply = await fetch(url.right, {
      headers: { 'Cache-Control': 'no-cache, no-store, max-age=0' },
      signal: patience.signal,
    })
    const refusal = refuseStatus(reply.status)
    if (!refusal) return readManifest(await reply.text())
    await reply.body?.cancel()
    return left(refusal)
  } catch (thrown) {
    return left(CheckUpdateNetworkError.make(describeThrown(thrown)))
  } finally {
    stopTimer()
  }
}
