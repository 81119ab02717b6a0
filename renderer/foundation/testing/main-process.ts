import type { ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { onTestFinished } from 'vitest'

import { SessionHelper } from '../../../shared/session/session.ts'
import type { SessionWithClientIdDestructured } from '../../../shared/session/session.ts'
import { manualClock, startStudio, startTestHub } from '../../../test/harness/page-tests.mjs'
import type { StudioMember } from '../../../test/harness/page-tests.mjs'

declare global {
  interface Window {
    happyDOM?: { settings: { fetch: { disableSameOriginPolicy: boolean } } }
  }
}

/**
 * Connects the test's page to a whole hub and the sample studio, until the test ends. React draws by itself, as in
 * the hub, so tests wait for what they expect. The studio's time stands still: a request that it delays is answered
 * once the test moves its clock.
 */
export async function startMainProcess() {
  const clock = manualClock(Date.now())
  const studio = await startStudio({ clock })
  const hub = await startTestHub({ studio: { buildVars: studio.hubVars } })
  const connect = () => {
    window.hubShell = hub.shell.connectPage()
  }
  connect()
  // In the hub, the desktop shell lets the page call the backend.
  if (window.happyDOM) window.happyDOM.settings.fetch.disableSameOriginPolicy = true
  const root = createRoot(document.createElement('div'))
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: false })
  onTestFinished(async () => {
    root.unmount()
    Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
    delete window.hubShell
    localStorage.clear()
    await hub.stop()
    await studio.stop()
  })

  return {
    studio,
    clock,
    draw: (node: ReactNode) => root.render(node),
    makeSession: (member: StudioMember): SessionWithClientIdDestructured =>
      SessionHelper.intoDestructured(studio.signIn(member))!,
    async restart(): Promise<void> {
      await hub.restart()
      connect()
    },
  }
}
