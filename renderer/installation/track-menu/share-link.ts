import { getDynamicBaseUrl } from '../../foundation/helpers/helpers.ts'

export interface SharedPlace {
  namespace: string
  gameId: string
  /** The track in its channel, or the build in its version. */
  of: { channelId: string; trackId: string } | { versionId: string; buildId: string }
}

interface Addresses {
  /** The address of the web console, which passes the inner link on to the hub. */
  baseUrl: string
  /** The start of the hub's own links: "kelvo-hub://". */
  scheme: string
}

const pathOf = ({ gameId, of }: SharedPlace): string[] =>
  'trackId' in of
    ? ['games', gameId, 'channels', of.channelId, 'tracks', of.trackId]
    : ['games', gameId, 'versions', of.versionId, 'builds', of.buildId]

/** A link that opens the track or build in a colleague's hub, and plays it there. */
export function makeShareLink(place: SharedPlace, { baseUrl, scheme }: Addresses): string {
  const query = new URLSearchParams({ namespace: place.namespace, play: 'true' })
  if ('buildId' in place.of) query.set('redirectTo', 'build')
  const path = pathOf(place).map(encodeURIComponent).join('/')
  const inner = `${scheme}redirect-page/${path}?${query}`
  return `${getDynamicBaseUrl(baseUrl)}?url=${encodeURIComponent(inner)}`
}
