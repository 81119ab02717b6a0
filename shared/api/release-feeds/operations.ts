/** The feeds are public files: nothing but the address is sent. Base and file name are joined as plain text. */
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

/** The folder of the macOS feed, which lies beside that of the hub's other releases. */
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

/** In bytes; 0 when the server does not tell. */
export async function fetchDownloadableDesktopAppSize({
  apiParam,
  fileName,
}: Argument & { fileName: string }): Promise<Fetched<number>> {
  const reply = await fetchGuardNonJSON(() =>
    send(apiParam, 'HEAD', `${apiParam.urls.desktopReleaseURL}/${fileName}`),
  )
  return isLeft(reply) ? reply : right(Number(reply.right.headers.get('content-length')))
}
