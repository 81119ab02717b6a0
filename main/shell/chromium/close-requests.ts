import type { DevToolsSession } from './session.ts'

/**
 * The browser asks before it unloads the page, but does not say why. A reload announces its navigation first, so a
 * question without one means that the window closes, and the hub decides about that.
 */
export function answerCloseRequests(
  session: DevToolsSession,
  topFrameId: string,
  mayClose: () => boolean,
): void {
  let isNavigating = false

  session.on('Page.frameRequestedNavigation', ({ frameId }) => {
    if (frameId === topFrameId) isNavigating = true
  })
  session.on('Page.frameStartedNavigating', ({ frameId, navigationType }) => {
    const keepsDocument = navigationType === 'sameDocument' || navigationType === 'historySameDocument'
    if (frameId === topFrameId && !keepsDocument) isNavigating = true
  })
  session.on('Page.frameStoppedLoading', ({ frameId }) => {
    if (frameId === topFrameId) isNavigating = false
  })
  session.on('Page.javascriptDialogOpening', ({ type }) => {
    if (type !== 'beforeunload') return
    const accept = isNavigating || mayClose()
    session.send('Page.handleJavaScriptDialog', { accept }).catch(() => {
      // The window closed while the question was open.
    })
  })
}
