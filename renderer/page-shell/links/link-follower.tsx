import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import type { ReactNode } from 'react'
import { matchPath, useLocation, useNavigate } from 'react-router'

import { RedirectTo } from '../../../shared/frame/links.ts'
import type { RedirectCommand } from '../../../shared/frame/links.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { isGuestUser } from '../../foundation/roles/roles.ts'
import { AppStateSessionHelper, useMember } from '../../foundation/state/state.ts'
import { menus, openGame } from '../../foundation/vocabulary/hub-routes.ts'
import { t } from '../../texts/texts.ts'
import { useTenantStatus } from '../data/tenant.ts'
import { useKeepGame, useSwitchGameContext, useSwitchNamespace } from '../game-choice/game-choice.ts'
import { place } from '../page-feature.tsx'
import { locateLink } from './locate-link.ts'
import { usePendingRedirectCommand } from './pending-link.ts'
import { useReachableStudios } from './reachable-studios.ts'

/** Tells a member that they may not see the channel of the link that they have opened. */
export const ChannelInvitationNotGrantedAccessDialog = place<{ onClose(): void }>()

/** The page where members find channels asks whether they want to join this one. */
const isInvitation = ({ share, channelId, trackId }: RedirectCommand): boolean =>
  share && channelId !== null && trackId === null

const notFound = {
  game: t('AppComponent.subscribeRedirect.game.notFound'),
  channel: t('AppComponent.subscribeRedirect.channel.notFound'),
  namespace: t('AppComponent.subscribeRedirect.namespace.notFound'),
}

/** Opens what a link names. It stops where it is once the signal says that the link has been overtaken. */
function useFollowGameLink(tellForbidden: (isForbidden: boolean) => void) {
  const { namespace } = useMember()
  const ownParam = useAPIAsyncParamContextNonAborting()
  const { isReachable } = useReachableStudios()
  const switchNamespace = useSwitchNamespace()
  const keepGame = useKeepGame()
  const navigate = useNavigate()
  const notify = useNotify()
  const isInGame = matchPath(`${openGame}/*`, useLocation().pathname) !== null

  return async (link: RedirectCommand, signal: AbortSignal): Promise<void> => {
    const leave = async () => (isInGame ? undefined : navigate(menus.games, { replace: true }))
    // The page that the hub starts with would open the last game meanwhile.
    if (!isInGame) await navigate(menus.openingLink, { replace: true })

    const studio = link.namespace || namespace
    const isInReach = await isReachable(studio)
    if (signal.aborted) return
    if (!isInReach) {
      notify.warn(notFound.namespace)
      return leave()
    }
    const apiAsyncParam = { ...ownParam, getAbortControllerSignal: () => signal }
    const { game, address, missing, isForbidden } = await locateLink(link, {
      apiAsyncParam,
      namespace: studio,
    })
    if (signal.aborted) return
    // There the link is followed anew.
    if (game && studio !== namespace) return switchNamespace(studio, menus.openingLink)

    if (missing) notify.warn(notFound[missing])
    tellForbidden(isForbidden === true)
    if (game) await keepGame(game)
    return address ? navigate(address) : leave()
  }
}

/** Follows the pending link, and begins anew when a newer one comes or the member has got into another studio. */
export function useSubscribeRedirectPage() {
  const { user, namespace } = useMember()
  const { redirectCommand, setRedirectCommand } = usePendingRedirectCommand()
  const { isKnown, isReachable } = useReachableStudios()
  const [isErrorNoAccessChannel, setIsErrorNoAccessChannel] = useState(false)
  const { setIsSwitchGameOpen } = useSwitchGameContext()
  const followGameLink = useFollowGameLink(setIsErrorNoAccessChannel)
  const switchNamespace = useSwitchNamespace()
  const client = useQueryClient()

  async function openStudio(studio: string | null): Promise<void> {
    if (studio && studio !== user.namespace) await AppStateSessionHelper.refreshSession()
    if (studio && (await isReachable(studio))) await switchNamespace(studio)
  }

  const follow = useEffectEvent(async (link: RedirectCommand, signal: AbortSignal): Promise<void> => {
    const finish = () => setRedirectCommand(null)
    setIsSwitchGameOpen(false)
    if (isGuestUser(user.roles)) return finish()
    if (link.refetchTenantStatus) {
      await client.invalidateQueries({ queryKey: useTenantStatus.key })
      return finish()
    }
    if (link.redirectTo === RedirectTo.selectNamespace) {
      // In the other studio nothing is left of the link to follow.
      await finish()
      return openStudio(link.namespace)
    }
    if (link.gameId) await followGameLink(link, signal)
    if (!signal.aborted && !isInvitation(link)) await finish()
  })

  useEffect(() => {
    if (!redirectCommand || !isKnown) return
    const run = new AbortController()
    follow(redirectCommand, run.signal).catch(console.error)
    return () => run.abort()
  }, [redirectCommand, namespace, isKnown])

  return { isErrorNoAccessChannel, resetErrorNoAccessChannel: () => setIsErrorNoAccessChannel(false) }
}

export function LinkFollower({ children }: { children: ReactNode }) {
  const { isErrorNoAccessChannel, resetErrorNoAccessChannel } = useSubscribeRedirectPage()
  return (
    <>
      {children}
      {isErrorNoAccessChannel && (
        <ChannelInvitationNotGrantedAccessDialog onClose={resetErrorNoAccessChannel} />
      )}
    </>
  )
}
