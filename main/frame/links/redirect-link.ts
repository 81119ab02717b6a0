import { RedirectTo } from '../../../shared/frame/links.ts'
import type { RedirectCommand } from '../../../shared/frame/links.ts'

const REDIRECT_HOST = 'redirect-page'

export const isRedirectLink = (link: URL): boolean => link.host === REDIRECT_HOST

/** The id that follows a word anywhere in the path, in whatever order the ids stand. */
const findId = (path: string, word: string): string | null =>
  new RegExp(`${word}/([A-Za-z0-9_-]+)`).exec(path)?.[1] ?? null

/** Null for a link that names nothing the page could open. */
export function readRedirectLink({ pathname, searchParams }: URL): RedirectCommand | null {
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
