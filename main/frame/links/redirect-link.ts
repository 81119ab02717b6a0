import { RedirectTo } from '../../../shared/frame/links.ts'
import type { RedirectCommand } from '../../../shared/frame/links.ts'

const REDIRECT_HOST = 'redirect-page'

const NOTHING: RedirectCommand = {
  gameId: '',
  versionId: null,
  buildId: null,
  channelId: null,
  trackId: null,
  download: false,
  deploy: false,
  play: false,
  share: false,
  namespace: null,
  refetchTenantStatus: false,
  redirectTo: null,
}

/** Returns the id that follows a word anywhere in the path. The ids may come in any order. */
const findId = (path: string, word: string): string | null =>
  new RegExp(`${word}/([A-Za-z0-9_-]+)`).exec(path)?.[1] ?? null

const onlyId = (value: string | null): string | null => (/^[\w-]+$/.test(value ?? '') ? value : null)

const PAGE_HOST = 'games'
const PAGE_PATH = /^\/([\w-]+)\/(?:(crash\/issue)|channels\/[a-z]+)\/([\w-]+)\/?$/i

/**
 * The assistant links to crashes and channels with "kelvo-hub://games/…". Such a link only opens their page, even if
 * its parameters ask for more.
 */
function readPageLink({ host, pathname, searchParams }: URL): RedirectCommand | null {
  const [, gameId, crash, id] = PAGE_PATH.exec(pathname) ?? []
  if (host !== PAGE_HOST || !gameId || !id) return null
  if (!crash) return { ...NOTHING, gameId, channelId: id, redirectTo: RedirectTo.channel }
  const eventId = onlyId(searchParams.get('eventId'))
  const versionId = onlyId(searchParams.get('versionId'))
  return { ...NOTHING, gameId, versionId, issueId: id, ...(eventId && { eventId }) }
}

export const isRedirectLink = (link: URL): boolean =>
  link.host === REDIRECT_HOST || readPageLink(link) !== null

/** Returns null for a link that names nothing the page could open. */
export function readRedirectLink(link: URL): RedirectCommand | null {
  const { host, pathname, searchParams } = link
  if (host !== REDIRECT_HOST) return readPageLink(link)
  const gameId = findId(pathname, 'games')
  const redirectTo = searchParams.get('redirectTo')
  const refetchTenantStatus = searchParams.get('refetch-tenant-status')
  if (!gameId && redirectTo !== RedirectTo.selectNamespace && !refetchTenantStatus) return null
  const isOn = (flag: string) => searchParams.get(flag) === 'true'
  return {
    gameId: gameId ?? '',
    versionId: findId(pathname, 'versions'),
    buildId: findId(pathname, 'builds'),
    channelId: findId(pathname, 'channels'),
    trackId: findId(pathname, 'tracks'),
    download: isOn('download'),
    deploy: isOn('deploy'),
    play: isOn('play'),
    share: isOn('share'),
    namespace: searchParams.get('namespace'),
    refetchTenantStatus: isOn('refetch-tenant-status'),
    redirectTo,
  }
}
