import { useEffect, useEffectEvent, useRef } from 'react'

import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { ToastNotificationSuite, useNotify } from '../../foundation/overlay/overlay.ts'
import { desktopNotificationProxy, sessionManagerProxy } from '../../foundation/proxies/proxies.ts'
import { followNetwork, useAppState, useAppStateContainer } from '../../foundation/state/state.ts'
import { refreshSessionWhenRefused } from './refresh-session.ts'

function whenFocused(run: () => void): void {
  if (document.hasFocus()) run()
  else window.addEventListener('focus', run, { once: true })
}

/** Members must learn at once that nothing is updated any more, even while they do something else. */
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

/** Some messages stay until they are closed. They are none of the next member's business. */
function useOwnMessages(): void {
  const userId = useAppState().app.session?.user_id
  const toasts = ToastNotificationSuite.use()
  const reader = useRef(userId)
  useEffect(() => {
    if (!userId || userId === reader.current) return
    if (reader.current) toasts?.listNotifications.forEach(toasts.remove)
    reader.current = userId
  }, [userId, toasts])
}

/** What keeps the page connected to its studio, whoever is signed in. Draws nothing. */
export function GlobalServices(): null {
  const container = useAppStateContainer()
  const { NIMBREL_BASE_URL } = useAppVars().vars
  useEffect(() => followNetwork(container, NIMBREL_BASE_URL), [container, NIMBREL_BASE_URL])
  useEffect(() => refreshSessionWhenRefused(), [])
  useForcedLogoutNotice()
  useOwnMessages()
  return null
}
