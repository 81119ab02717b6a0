/** Finds the page for a link within a studio, as far as the member may see it. */
import { generatePath } from 'react-router'

import { fetchChannelById } from '../../../shared/api/channels/operations.ts'
import { fetchGameById } from '../../../shared/api/games/operations.ts'
import type { Game } from '../../../shared/api/games/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { RedirectTo } from '../../../shared/frame/links.ts'
import type { RedirectCommand } from '../../../shared/frame/links.ts'
import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import { retried } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import {
  crashPath,
  gameChannelPath,
  linkToChannel,
  versionPath,
} from '../../foundation/vocabulary/hub-routes.ts'

const { matchHTTPError } = ExtendedFetchErrorsHelper

export interface LinkPlace {
  game: Game | null
  /** Null when the link leads nowhere. */
  address: string | null
  /** Opens the group of the sidebar that lists the channel. */
  state?: { openSidebar: string }
  /** Set when the backend answers "not found", which it also does for what the member may not see. */
  missing?: 'game' | 'channel'
  isForbidden?: boolean
}

/** Passes on what the link asks for, such as to play. The opened page then does it. */
const withQuery = (path: string, { play, download }: RedirectCommand, what: Record<string, string>) => {
  const wishes = { ...(play && { play: 'true' }), ...(download && { download: 'true' }) }
  const query = new URLSearchParams({ ...wishes, ...what }).toString()
  return query ? `${path}?${query}` : path
}

function addressOfBuild(link: RedirectCommand): string | null {
  const { gameId, versionId, buildId } = link
  if (!versionId || !buildId) return null
  return withQuery(generatePath(versionPath, { gameId, versionId }), link, {
    buildId,
  })
}

const addressOfCrash = (link: RedirectCommand, issueId: string): string =>
  withQuery(generatePath(crashPath.issue, { gameId: link.gameId, issueId }), link, {
    ...(link.eventId && { eventId: link.eventId }),
    ...(link.versionId && { versionId: link.versionId }),
  })

export async function locateLink(
  link: RedirectCommand,
  caller: Caller & { namespace: string },
): Promise<LinkPlace> {
  const { gameId, channelId, trackId } = link
  const found = await retried(fetchGameById)({ ...caller, gameId })
  if (isLeft(found)) {
    const isMissing = matchHTTPError(found.left, StatusCodes.NOT_FOUND)
    return { game: null, address: null, ...(isMissing && { missing: 'game' }) }
  }
  const game = found.right
  const discover = generatePath(gameChannelPath.discover, { gameId })
  if (link.redirectTo === RedirectTo.build) return { game, address: addressOfBuild(link) }
  if (link.issueId) return { game, address: addressOfCrash(link, link.issueId) }
  const isToChannel = trackId !== null || link.redirectTo === RedirectTo.channel
  if (!channelId || !isToChannel) return { game, address: discover }

  const channel = await retried(fetchChannelById)({ ...caller, gameId, channelId })
  if (!isLeft(channel)) {
    const { to, state } = linkToChannel(channel.right)
    return { game, address: withQuery(to, link, { ...(trackId && { trackId }) }), state }
  }
  if (matchHTTPError(channel.left, StatusCodes.ACCESS_FORBIDDEN)) {
    return { game, address: discover, isForbidden: true }
  }
  const isMissing = matchHTTPError(channel.left, StatusCodes.NOT_FOUND)
  return { game, address: null, ...(isMissing && { missing: 'channel' }) }
}
