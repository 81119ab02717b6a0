import { useEffect, useEffectEvent } from 'react'

import { useNotify } from '../../foundation/overlay/toasts/notify.ts'
import { desktopNotificationProxy, sessionManagerProxy } from '../../foundation/proxies/proxies.ts'
import { useAppState } from '../../foundation/state/state.ts'

function whenFocused(run: () => void): void {
  if (document.hasFocus()) run()
  else window.addEventListener('focus', run, { once: true })
}

/** Members must learn at once that nothing is updated any more, even while they do something else. */
export function LogoutNotificationManager(): null {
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
      .catch(console.error)
    whenFocused(() => notify.warn('You have been logged out due to session timeout. Please login again.'))
  })
  useEffect(() => sessionManagerProxy.onForcedLogout(() => tell()), [])
  return null
}
