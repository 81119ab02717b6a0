import { useCallback, useEffect, useEffectEvent } from 'react'
import { atom, useAtom } from 'jotai'
import { atomWithReset } from 'jotai/utils'

import { RedirectCommandCodec } from '../../../shared/frame/links.ts'
import type { RedirectCommand } from '../../../shared/frame/links.ts'
import { useAtomLocalStorage } from '../../foundation/hooks/hooks.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { commandQueueMapProxy, deeplinkProxy } from '../../foundation/proxies/proxies.ts'
import { PENDING_LINK_KEY } from '../../foundation/state/state.ts'

const pendingAtom = atomWithReset<RedirectCommand | null>(null)
const leftToPageAtom = atom<RedirectCommand | null>(null)

/** An older hub may have stored the link in another form. */
const onlyReadable = (command: unknown): RedirectCommand | null =>
  RedirectCommandCodec.is(command) ? command : null

/** The newest link that hasn't been followed yet. It waits for a sign-in, and survives a restart. */
export function usePendingRedirectCommand() {
  const [command, set, , read] = useAtomLocalStorage({ key: PENDING_LINK_KEY, baseAtom: pendingAtom })
  const [leftToPage, leaveToPage] = useAtom(leftToPageAtom)
  return {
    redirectCommand: onlyReadable(command),
    setRedirectCommand: set,
    /**
     * True once the link has opened its page. The link stays pending until that page has done what the link asks for.
     */
    isLeftToPage: command !== null && command === leftToPage,
    leaveToPage,
    getLocalStorage: useCallback(() => onlyReadable(read()), [read]),
  }
}

/** Takes the links that wait in the main process, including those that came before the page was there. */
export function useRedirectManager(): void {
  const { setRedirectCommand } = usePendingRedirectCommand()
  const take = useEffectEvent(async () => {
    let newest: RedirectCommand | null = null
    for (let next; (next = await commandQueueMapProxy.redirectPage.pop());) newest = next
    if (newest) await setRedirectCommand(newest)
  })
  useEffect(() => {
    const takeAll = () => void take().catch(reportTo('[links] / take'))
    const stop = commandQueueMapProxy.redirectPage.onCall(takeAll)
    takeAll()
    deeplinkProxy.initiateDeeplink('').catch(reportTo('[links] / begin'))
    return stop
  }, [])
}
