import { getDynamicBaseUrl } from '../../foundation/helpers/helpers.ts'

export interface SharedPlace {
  namespace: string
  gameId: string
  /** The channel and the track, or the version and the build. */
  of: { channelId: string; trackId: string } | { versionId: string; buildId: string }
}

interface Addresses {
  /** Of the backend's web side, which hands the inner link to the hub. */
  baseUrl: string
  /** With which the hub's own links begin: "kelvo-hub://". */
  scheme: string
}

const pathOf = ({ gameId, of }: SharedPlace): string[] =>
  'trackId' in of
    ? ['games', gameId, 'channels', of.channelId, 'tracks', of.trackId]
    : ['games', gameId, 'versions', of.versionId, 'builds', of.buildId]

/** Opens the track or the build in the hub of whoever follows it, and plays it if it is installed there. */
export function makeShareLink(place: SharedPlace, { baseUrl, scheme }: Addresses): string {
  const query = new URLSearchParams({ namespace: place.namespace, play: 'true' })
  if ('buildId' in place.of) query.set('redirectTo', 'build')
  const path = pathOf(place).map(encodeURIComponent).join('/')
  const inner = `${scheme}redirect-page/${path}?${query}`
  return `${getDynamicBaseUrl(baseUrl)}?url=${encodeURIComponent(inner)}`
}
