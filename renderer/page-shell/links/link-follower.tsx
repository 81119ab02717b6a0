import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import type { ReactNode } from 'react'

import { RedirectTo } from '../../../shared/frame/links.ts'
import type { RedirectCommand } from '../../../shared/frame/links.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { isGuestUser } from '../../foundation/roles/roles.ts'
import { AppStateSessionHelper, useMember } from '../../foundation/state/state.ts'
import { useTenantStatus } from '../data/tenant.ts'
import { useOpenedDialog } from '../frame/opened-dialog.ts'
import { useSwitchGameContext, useSwitchNamespace } from '../game-choice/game-choice.ts'
import { place } from '../page-feature.tsx'
import { usePendingRedirectCommand } from './pending-link.ts'
import { useReachableStudios } from './reachable-studios.ts'
import { useGameLinks } from './use-game-links.ts'

/** Shown to members who may not see the channel of the link that they have opened. */
export const ChannelInvitationNotGrantedAccessDialog = place<{ onClose(): void }>()

/** Follows the pending link. It starts again when a newer link comes or the studio has changed. */
export function useSubscribeRedirectPage() {
  const { user, namespace } = useMember()
  const { redirectCommand, setRedirectCommand, isLeftToPage, leaveToPage } = usePendingRedirectCommand()
  const { isKnown, isReachable } = useReachableStudios()
  const [isErrorNoAccessChannel, setIsErrorNoAccessChannel] = useState(false)
  const { setIsSwitchGameOpen } = useSwitchGameContext()
  const [, setOpenedDialog] = useOpenedDialog()
  const gameLinks = useGameLinks(setIsErrorNoAccessChannel)
  const switchNamespace = useSwitchNamespace()
  const client = useQueryClient()

  async function openStudio(studio: string | null): Promise<void> {
    if (studio && studio !== user.namespace) await AppStateSessionHelper.refreshSession()
    if (studio && (await isReachable(studio))) await switchNamespace(studio)
  }

  /** Keeps a newer link that may have come in the meantime. */
  const forget = (link: RedirectCommand) =>
    setRedirectCommand((pending) => (pending === link ? null : pending))

  const follow = useEffectEvent(async (link: RedirectCommand, signal: AbortSignal): Promise<void> => {
    const finish = () => forget(link)
    // Close everything that would cover the page to which the link leads.
    setIsSwitchGameOpen(false)
    setOpenedDialog(null)
    if (isGuestUser(user.roles)) return finish()
    if (link.refetchTenantStatus) {
      await client.invalidateQueries({ queryKey: useTenantStatus.key })
      return finish()
    }
    if (link.redirectTo === RedirectTo.selectNamespace) {
      // This link only switches the studio, so nothing is left to follow afterwards.
      await finish()
      return openStudio(link.namespace)
    }
    const end = link.gameId === '' ? 'done' : await gameLinks.follow(link, signal)
    if (end === 'done') await finish()
    if (end === 'left to its page') leaveToPage(link)
  })
  /** Drops a link that can't be followed. Otherwise the hub would try it, and fail, again at every start. */
  const giveUp = useEffectEvent(async (link: RedirectCommand, error: unknown) => {
    reportTo('[links] / follow')(error)
    await forget(link)
    await gameLinks.leave()
  })

  useEffect(() => {
    if (!redirectCommand || !isKnown || isLeftToPage) return
    const run = new AbortController()
    follow(redirectCommand, run.signal).catch((error) => giveUp(redirectCommand, error))
    return () => run.abort()
  }, [redirectCommand, namespace, isKnown, isLeftToPage])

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
