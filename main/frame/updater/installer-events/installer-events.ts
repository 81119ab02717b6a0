/**
 * The Windows installer starts the hub with an option that names an event, such as an update. The hub handles the
 * event and quits. Only after the first-run event does it start normally.
 */
import { existsSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import path from 'node:path'

import { sleep } from '../../../../shared/core/clock.ts'
import { readAppSetting, SETTING_STATE_KEY } from '../../../../shared/frame/settings.ts'
import { readTextFile } from '../../../files/read-file.ts'
import { runToEnd } from '../../../processes/run.ts'
import { AutostartFns } from '../../autostart/autostart.ts'
import {
  parseSchemeUrl,
  removeAsDefaultProtocolClient,
  setAsDefaultProtocolClient,
} from '../../links/links.ts'
import type { Verb, VerbContext } from '../../verb.ts'
import { startDetached } from '../start-detached.ts'
import { makeSquirrelEventFileLogger } from './installer-log.ts'
import type { SquirrelEventFileLogger } from './installer-log.ts'
import { removeOtherVersions } from './old-versions.ts'
import { findInstalledPlaces } from './places.ts'
import type { InstalledPlaces } from './places.ts'
import { removeMemberData } from './remove-data.ts'

const QUIT_PAUSE_MS = 1000
const TOOL_LOOKS = 3
const TOOL_PAUSE_MS = 3000

interface EventContext extends VerbContext {
  places: InstalledPlaces
  log: SquirrelEventFileLogger
}

/** The installer may not have put its tool into place yet. */
async function createShortcut({ machine, places }: EventContext): Promise<void> {
  const { exeName, updateTool } = places
  for (let look = 1; look <= TOOL_LOOKS; look++) {
    if (existsSync(updateTool)) {
      await startDetached(updateTool, ['--createShortcut', exeName], { env: machine.env }).catch(() => {})
      return
    }
    if (look < TOOL_LOOKS) await sleep(TOOL_PAUSE_MS, machine.clock)
  }
  console.error(`Path ${updateTool} does not exist after ${TOOL_LOOKS} retries.`)
}

/** An update causes a first-run event as well, and must not undo what the member has chosen. */
async function wantsAutostart({ userDataDir }: InstalledPlaces): Promise<boolean> {
  const stored = await readTextFile(path.join(userDataDir, 'persist', SETTING_STATE_KEY))
  return readAppSetting(stored.state === 'read' ? stored.value : null).autoStartNimbrelOnWinStart
}

async function onFirstRun(context: EventContext): Promise<boolean> {
  const { appVars, log, places, shell } = context
  const appVersion = appVars.vars.APP_VERSION
  log.info({ info: 'squirrel-firstrun', appVersion })
  if (appVersion.includes('alpha')) void removeOtherVersions(places, appVersion, log)
  const isOn = await wantsAutostart(places)
  // Setting it again would turn autostart back on for members who have turned it off in the settings of Windows.
  if (!isOn || !AutostartFns.isEnabled(shell)) AutostartFns.set(shell, isOn)
  void createShortcut(context)
  return false
}

async function onInstall(context: EventContext): Promise<boolean> {
  const { appVars, log, machine, options, shell } = context
  log.info({
    info: 'squirrel-install or squirrel-updated',
    appVersion: appVars.vars.APP_VERSION,
    'squirrel-install': 'squirrel-install' in options,
    'squirrel-updated': 'squirrel-updated' in options,
  })
  void createShortcut(context)
  const scheme = parseSchemeUrl(appVars)
  if (scheme) setAsDefaultProtocolClient(shell, scheme)
  await sleep(QUIT_PAUSE_MS, machine.clock)
  return true
}

async function onUninstall({ appVars, log, machine, places, shell }: EventContext): Promise<boolean> {
  log.info({ info: 'squirrel-uninstall', appVersion: appVars.vars.APP_VERSION })
  // The installer waits for only ten seconds, so the slowest step comes last.
  AutostartFns.set(shell, false)
  const scheme = parseSchemeUrl(appVars)
  if (scheme) removeAsDefaultProtocolClient(shell, scheme)
  const shortcut = runToEnd(places.updateTool, ['--removeShortcut', places.exeName], { env: machine.env })
  await rm(places.electronShortcut, { force: true }).catch(() => {})
  await removeMemberData(places, machine, log)
  await shortcut
  await sleep(QUIT_PAUSE_MS, machine.clock)
  return true
}

async function onObsolete({ appVars, log }: EventContext): Promise<boolean> {
  log.info({ info: 'squirrel-obsolete', appVersion: appVars.vars.APP_VERSION })
  return true
}

const EVENTS: Record<string, (context: EventContext) => Promise<boolean>> = {
  'squirrel-firstrun': onFirstRun,
  'squirrel-install': onInstall,
  'squirrel-updated': onInstall,
  'squirrel-uninstall': onUninstall,
  'squirrel-obsolete': onObsolete,
}

/**
 * The installer puts its option first. An option in any other place was written by somebody else, for example into a
 * link that the member has clicked.
 */
function findHandler([, first = '']: readonly string[]) {
  const [option = ''] = first.split('=')
  return Object.entries(EVENTS).find(([name]) => option === `--${name}`)?.[1]
}

/** Resolves to true when the hub must quit instead of starting. */
export const handleSquirellEvents: Verb = async (context) => {
  const { appVars, machine, shell } = context
  const handle = findHandler(shell.args)
  if (!handle || machine.platform !== 'win32') return false
  const places = findInstalledPlaces(shell, appVars)
  const log = makeSquirrelEventFileLogger({ logFilePath: places.logFile, clock: machine.clock })
  return handle({ ...context, places, log })
}
