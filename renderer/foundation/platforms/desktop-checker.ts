/** Reading `window.top` throws when a page of another origin embeds this one. */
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
  /** True in the hub's own window. Links then open in the system's browser instead of the page. */
  isDesktopApp: (): boolean => DesktopChecker.desktopApp && !isInIframe(),
}
