/** The first steps of the start, before any service: make sure that no other hub is running, and begin the log. */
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

/** If a hub is already running, this one passes its command line to it and ends. */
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

/** Dialogs and windows can be opened once this has started. */
export const desktopReady: Feature = {
  name: 'desktop',
  async start({ machine: { clock, desktopPauseMs = DESKTOP_PAUSE_MS }, shell }) {
    await shell.ready()
    if (desktopPauseMs > 0) await sleep(desktopPauseMs, clock)
  },
}

/** Copies everything printed to the console into a log file of this start. */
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

/** Gives pages the app variables and a log to write to, which they need from the first moment. */
export const pageBasics: Feature = {
  name: 'page basics',
  channels: [channelName.appVars, LogChannels],
  start({ appVars, bridge, shell }) {
    makeAppVarsProvider(bridge, appVars)
    acceptPageEntries(bridge)
    const { NIMBREL_BASE_URL, NIMBREL_WS_URL } = appVars.vars
    // The backend accepts event sockets only from its own origin, and a page can't set the Origin header itself.
    const urlPrefix = `${trimCharFromStringEnd(NIMBREL_WS_URL)}/`
    return shell.setRequestHeaders([{ urlPrefix, set: { Origin: NIMBREL_BASE_URL } }])
  },
}
