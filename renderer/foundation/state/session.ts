import { AIRendererIPC } from '../../assistant/page-client.ts'
import { LAST_ACTIVE_TIME_KEY } from '../page-utilities/last-active-time.ts'
import { sessionManagerProxy } from '../proxies/frame.ts'
import { changeApp } from './app-state.ts'
import type { AppStateContainer } from './app-state.ts'

/** What the page remembers for the member who is signed in. */
const MEMBER_KEYS = [
  'setup-wizard-page-state',
  'setup-wizard-state',
  'setup-wizard-active-steps',
  'use-upload-build-upload-params',
  LAST_ACTIVE_TIME_KEY,
]

/** Makes the container a mirror of the main process's session, for as long as the page lives. */
async function bindtoMain(container: AppStateContainer): Promise<void> {
  let hasChanged = false
  sessionManagerProxy.sessionChangeSubcriber.events.subscribe('message', (session) => {
    hasChanged = true
    void changeApp(container, { session })
  })
  const session = await sessionManagerProxy.bridge.safeGetSession(null)
  // An announcement that came meanwhile is newer than this answer.
  if (session && !hasChanged) await changeApp(container, { session })
}

/** Nobody waits for the answers: the main process announces the end of the session. */
function clearSession(): void {
  for (const key of MEMBER_KEYS) localStorage.removeItem(key)
  sessionManagerProxy.bridge.clearSession(null).catch(console.error)
  AIRendererIPC.common.bridge.clearChatHistory(null).catch(console.error)
}

export const AppStateSessionHelper = {
  bindtoMain,
  clearSession,
  refreshSession: () => sessionManagerProxy.bridge.refreshSession(null),
  setSession: sessionManagerProxy.bridge.setSession,
  safeGetSession: () => sessionManagerProxy.bridge.safeGetSession(null),
}
