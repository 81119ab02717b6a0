/** What the start does before any service: being the only hub, and having a log of what follows. */
import { noData, makeSerializableErrorCodec } from '../../shared/core/errors.ts'
import { sleep } from '../../shared/core/clock.ts'
import { channelName } from '../../shared/frame/app-vars.ts'
import { LogChannels } from '../../shared/frame/logs.ts'
import { trimCharFromStringEnd } from '../../shared/text/urls.ts'
import { makeAppVarsProvider } from '../frame/app-vars.ts'
import { makeHeldCalls, openedUrls, secondStarts } from '../frame/held-calls.ts'
import type { Feature } from '../frame/hub.ts'
import { logPlace } from '../frame/logs/log-place.ts'
import { acceptPageEntries, FileLogger } from '../frame/logs/logs.ts'

const UserLockFailedError = makeSerializableErrorCodec('UserLockFailedError', noData)

/** A second start ends here; the running hub hears its command line. */
export const singleInstance: Feature = {
  name: 'single instance',
  async start({ provide, shell }) {
    const starts = provide(secondStarts, makeHeldCalls())
    const urls = provide(openedUrls, makeHeldCalls())
    shell.onOpenUrl(urls.take)
    const isOnly = await shell.lockSingleInstance(starts.take)
    if (!isOnly) return UserLockFailedError.make(null)
  },
}

const DESKTOP_PAUSE_MS = 1000

/** From here on there can be dialogs and windows. */
export const desktopReady: Feature = {
  name: 'desktop',
  async start({ machine: { clock, desktopPauseMs = DESKTOP_PAUSE_MS }, shell }) {
    await shell.ready()
    if (desktopPauseMs > 0) await sleep(desktopPauseMs, clock)
  },
}

/** Whatever is printed to the console from now on is also kept in a file of this start. */
export const consoleMirror: Feature = {
  name: 'console mirror',
  async start(hub) {
    const { appVars, machine } = hub
    const { clock } = machine
    const { folder, startTime } = hub.use(logPlace)
    const logger = await FileLogger.make({
      dir: folder,
      fileName: `main_${startTime}`,
      clock,
      showSignedUrls: appVars.vars.DIRECTIVE_DISABLE_SIGNED_URL_REDACTION_ON_LOG,
    })
    if (logger._tag === 'Left') return logger.left
    FileLogger.bindToGlobalConsole(logger.right, clock)
    hub.onStop(logger.right.close, { isLast: true })
  },
}

/** What every page reads and writes from its first moment on. */
export const pageBasics: Feature = {
  name: 'page basics',
  channels: [channelName.appVars, LogChannels],
  start({ appVars, bridge, shell }) {
    makeAppVarsProvider(bridge, appVars)
    acceptPageEntries(bridge)
    const { NIMBREL_BASE_URL, NIMBREL_WS_URL } = appVars.vars
    // The event socket lets in the backend's own origin only, and a page cannot choose what it sends as its own.
    const urlPrefix = `${trimCharFromStringEnd(NIMBREL_WS_URL)}/`
    return shell.setRequestHeaders([{ urlPrefix, set: { Origin: NIMBREL_BASE_URL } }])
  },
}
