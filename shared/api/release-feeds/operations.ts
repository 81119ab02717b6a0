/**
 * Release feeds are public files, so requests carry no token or other headers. The base URL and the file name are
 * simply joined with "/".
 */
import type { Codec } from '../../core/codec.ts'
import { isLeft, right } from '../../core/result.ts'
import type { APIParamUnauthorized } from '../../request/api-param.ts'
import { fetchGuard, fetchGuardNonJSON } from '../../request/guards.ts'
import type { Fetched } from '../../request/guards.ts'
import { describedBy, publicOperation } from '../operation/operation.ts'
import {
  DownloadableDesktopAppDataCodec,
  DownloadableLatestSdkDataCodec,
  DownloadableOtherSdkDataCodec,
  DownloadableSdkDataCodec,
} from './records.ts'

export interface Argument {
  apiParam: APIParamUnauthorized
}

const send = ({ fetch = globalThis.fetch }: APIParamUnauthorized, method: string, url: string) =>
  fetch(url, { method })

function feed<T>(base: 'cdnBaseURL' | 'desktopReleaseURL', fileName: string, codec: Codec<T>) {
  const described = publicOperation(`GET ${fileName}`, codec, { base, headers: 'none', signal: 'none' })
  return describedBy(described, ({ apiParam }: Argument) =>
    fetchGuard(() => send(apiParam, 'GET', `${apiParam.urls[base]}/${fileName}`), codec),
  )
}

export const fetchDownloadableSdkData = feed('cdnBaseURL', 'release.json', DownloadableSdkDataCodec)
export const fetchDownloadableSdkV2Data = feed('cdnBaseURL', 'sdk_release.json', DownloadableSdkDataCodec)
export const fetchDownloadableCliData = feed('cdnBaseURL', 'cli_release.json', DownloadableSdkDataCodec)
export const fetchDownloadableLatestSdkData = feed(
  'cdnBaseURL',
  'latest.json',
  DownloadableLatestSdkDataCodec,
)
export const fetchDownloadableOtherSdkData = feed('cdnBaseURL', 'other.json', DownloadableOtherSdkDataCodec)

export const fetchDownloadableDesktopAppData = feed(
  'desktopReleaseURL',
  'latest.json',
  DownloadableDesktopAppDataCodec,
)

export const fetchUnauthorizedDownloadableDesktopAppData = (param: APIParamUnauthorized) =>
  fetchDownloadableDesktopAppData({ apiParam: param })

/** Returns the folder of the macOS feed. It is on the same host as the other releases of the hub. */
export function getDownloadableMacUrl(releaseURL: string | undefined): string {
  const origin = releaseURL ? new URL(releaseURL).origin : ''
  return `${origin}/${releaseURL?.includes('staging') ? 'darwin-universal-staging' : 'darwin-universal'}`
}

export const fetchUnauthorizedDownloadableMacAppData = (
  param: APIParamUnauthorized,
): Promise<Fetched<Response>> =>
  fetchGuardNonJSON(() =>
    send(param, 'GET', `${getDownloadableMacUrl(param.urls.desktopReleaseURL)}/latest-mac.yml`),
  )

/** Returns the size in bytes, or 0 if the server doesn't send it. */
export async function fetchDownloadableDesktopAppSize({
  apiParam,
  fileName,
}: Argument & { fileName: string }): Promise<Fetched<number>> {
  const reply = await fetchGuardNonJSON(() =>
    send(apiParam, 'HEAD', `${apiParam.urls.desktopReleaseURL}/${fileName}`),
  )
  return isLeft(reply) ? reply : right(Number(reply.right.headers.get('content-length')))
}
