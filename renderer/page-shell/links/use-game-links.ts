import { matchPath, useLocation, useNavigate } from 'react-router'

import type { RedirectCommand } from '../../../shared/frame/links.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { menus, openGame } from '../../foundation/vocabulary/hub-routes.ts'
import { t } from '../../texts/texts.ts'
import { useKeepGame, useSwitchNamespace } from '../game-choice/game-choice.ts'
import { useArrival } from '../hooks/use-arrival.ts'
import { locateLink } from './locate-link.ts'
import { useReachableStudios } from './reachable-studios.ts'

const notFound = {
  game: t('AppComponent.subscribeRedirect.game.notFound'),
  channel: t('AppComponent.subscribeRedirect.channel.notFound'),
  namespace: t('AppComponent.subscribeRedirect.namespace.notFound'),
}

const isInvitation = ({ share, channelId, trackId }: RedirectCommand): boolean =>
  share && channelId !== null && trackId === null

/** 'overtaken' means that a newer run handles the link, 'left to its page' that the opened page does. */
export type LinkEnd = 'done' | 'overtaken' | 'left to its page'

/** Opens the game, channel, build or crash that a link names, also in another studio of the member. */
export function useGameLinks(tellForbidden: (isForbidden: boolean) => void) {
  const { namespace } = useMember()
  const ownParam = useAPIAsyncParamContextNonAborting()
  const { isReachable } = useReachableStudios()
  const switchNamespace = useSwitchNamespace()
  const keepGame = useKeepGame()
  const navigate = useNavigate()
  const arriveAt = useArrival()
  const notify = useNotify()
  const isInGame = matchPath(`${openGame}/*`, useLocation().pathname) !== null

  const leave = async () => (isInGame ? undefined : navigate(menus.games, { replace: true }))

  async function follow(link: RedirectCommand, signal: AbortSignal): Promise<LinkEnd> {
    // Leave the start page first, because it opens the last game by itself.
    if (!isInGame) await navigate(menus.openingLink, { replace: true })

    const studio = link.namespace || namespace
    const isInReach = await isReachable(studio)
    if (signal.aborted) return 'overtaken'
    if (!isInReach) {
      notify.warn(notFound.namespace)
      await leave()
      return 'done'
    }
    const apiAsyncParam = { ...ownParam, getAbortControllerSignal: () => signal }
    const { game, address, state, missing, isForbidden } = await locateLink(link, {
      apiAsyncParam,
      namespace: studio,
    })
    if (signal.aborted) return 'overtaken'
    if (game && studio !== namespace) {
      // The link stays pending and is followed again in the other studio.
      await switchNamespace(studio, menus.openingLink)
      return 'overtaken'
    }
    // When there is nothing to open, a member who is in a game stays there.
    if (game && (address || !isInGame)) await keepGame(game)
    if (signal.aborted) return 'overtaken'
    if (missing) notify.warn(notFound[missing])
    tellForbidden(isForbidden === true)
    await (address ? arriveAt(address, { state }) : leave())
    // For an invitation, the Discover page then asks whether the member wants to join the channel.
    return game && isInvitation(link) ? 'left to its page' : 'done'
  }
  return { follow, leave }
}
