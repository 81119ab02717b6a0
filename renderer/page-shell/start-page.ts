import { memoize } from '../../shared/core/cache.ts'
import type { AppVars } from '../../shared/frame/app-vars.ts'
import { reportTo } from '../foundation/logging/page-logger.ts'
import {
  AppStateContainer,
  AppStateSessionHelper,
  AppStateUserHelper,
  ownWindow,
  WindowModeStack,
} from '../foundation/state/state.ts'
import type { WindowMode } from '../foundation/state/state.ts'
import { ClientCredentialsHelper } from './client-credentials.ts'
import { followWindow } from './frame-state.ts'

/** For all screens that don't set their own window size. */
const BASE_WINDOW_MODE: WindowMode = {
  setResizable: true,
  setMinimumSize: { width: 1000, height: 700 },
  setSize: { width: 1460, height: 800 },
  onApply: (window) => void window.center(),
}

/**
 * Creates the state that lives as long as the page. It is memoized because React may call it more than once. It
 * doesn't wait for the session, which may take until the network is back, because a frameless window needs its buttons
 * at once.
 */
export const startPage = memoize((appVars: AppVars) => {
  const clientCredentials = ClientCredentialsHelper.fromAppVars(appVars)
  if (!clientCredentials) return null
  const container = new AppStateContainer({ currentWindow: ownWindow, clientCredentials })
  AppStateUserHelper.bindUser(container, appVars)
  AppStateSessionHelper.bindtoMain(container).catch(reportTo('[session] / follow'))
  followWindow(container)
  return { container, windowModes: WindowModeStack.init(ownWindow, [BASE_WINDOW_MODE]) }
})
