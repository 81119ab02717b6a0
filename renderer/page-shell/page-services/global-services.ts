import { useEffect, useEffectEvent, useRef } from 'react'

import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { ToastNotificationSuite, useNotify } from '../../foundation/overlay/overlay.ts'
import { desktopNotificationProxy, sessionManagerProxy } from '../../foundation/proxies/proxies.ts'
import { changeApp, followNetwork, useAppState, useAppStateContainer } from '../../foundation/state/state.ts'
import { refreshSessionWhenRefused } from './refresh-session.ts'

function whenFocused(run: () => void): void {
  if (document.hasFocus()) run()
  else window.addEventListener('focus', run, { once: true })
}

/**
 * Tells members that they were signed out, with a desktop notification too, because automatic updates stop from then
 * on.
 */
function useForcedLogoutNotice(): void {
  const { user } = useAppState().app
  const notify = useNotify()
  const tell = useEffectEvent(() => {
    if (!user?.displayName) return
    desktopNotificationProxy
      .showNotification({
        title: `${user.displayName} has been signed out`,
        body: 'All auto downloads will be stopped',
        timeoutType: 'never',
        isOpenWindowOnNotificationClicked: true,
      })
      .catch(reportTo('[services] / begin'))
    whenFocused(() => notify.warn('You have been logged out due to session timeout. Please login again.'))
  })
  useEffect(() => sessionManagerProxy.onForcedLogout(() => tell()), [])
}

/**
 * Messages that stay until closed tell of a member's builds, so they are hidden while nobody is signed in. After a
 * forced sign-out in the night, the same member gets them back. Another member finds no old messages.
 */
function useOwnMessages(): void {
  const userId = useAppState().app.session?.user_id
  const toasts = ToastNotificationSuite.use()
  const reader = useRef(userId)
  useEffect(() => {
    if (userId && userId !== reader.current) {
      if (reader.current) toasts?.clear()
      reader.current = userId
    }
    toasts?.holdBack(!userId)
  }, [userId, toasts])
}

/** Follows the network and the session, whoever is signed in. Renders nothing. */
export function GlobalServices(): null {
  const container = useAppStateContainer()
  const { NIMBREL_BASE_URL } = useAppVars().vars
  useEffect(() => followNetwork(container, NIMBREL_BASE_URL), [container, NIMBREL_BASE_URL])
  useEffect(
    () => refreshSessionWhenRefused((isSignInDown) => void changeApp(container, { isSignInDown })),
    [container],
  )
  useForcedLogoutNotice()
  useOwnMessages()
  return null
}
