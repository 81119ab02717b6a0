/** A page that may not look at the window around it stands in a frame of somebody else. */
function isInIframe(): boolean {
  try {
    return window.self !== window.top
  } catch {
    return true
  }
}

const isDesktopShell = (): boolean => window.hubShell !== undefined

export const DesktopChecker = {
  desktopApp: isDesktopShell(),
  isDesktopShell,
  isInIframe,
  /** Links then open in the system's browser rather than in the page. */
  isDesktopApp: (): boolean => DesktopChecker.desktopApp && !isInIframe(),
}
