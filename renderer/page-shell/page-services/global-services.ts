import { useEffect, useEffectEvent } from 'react'

import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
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

/** What keeps the page connected to its studio, whoever is signed in. Draws nothing. */
export function GlobalServices(): null {
  const container = useAppStateContainer()
  const { NIMBREL_BASE_URL } = useAppVars().vars
  useEffect(() => followNetwork(container, NIMBREL_BASE_URL), [container, NIMBREL_BASE_URL])
  useEffect(() => refreshSessionWhenRefused(), [])
  useForcedLogoutNotice()
  return null
}
