import os from 'node:os'
import tls from 'node:tls'
import { setFlagsFromString } from 'node:v8'

import { systemClock } from '../../shared/core/clock.ts'
import { decodeJson, dictionary, text } from '../../shared/core/codec.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import { ShellExit } from '../shell/common/shell-exit.ts'
import type { Shell } from '../shell/shell.ts'
import type { Hub, Machine } from './hub.ts'
import { log } from './logs/application-log.ts'

/** Lets `npm start` open the hub on a studio of its own: JSON of the values to replace. */
const DEVELOPMENT_VARS = 'HUB_BUILD_VARS'

function readDevelopmentVars(): Record<string, string> {
  return decodeJson(dictionary(text), process.env[DEVELOPMENT_VARS] ?? '') ?? {}
}

/** The machine that this process really runs on. */
export const thisMachine = ({ isPackaged, paths }: Pick<Shell, 'isPackaged' | 'paths'>): Machine => ({
  platform: process.platform as NodePlatform,
  arch: process.arch,
  // Only some systems name the host in the environment, where the page looks for it.
  env: { HOSTNAME: os.hostname(), ...process.env },
  homeDir: os.homedir(),
  personalFolders: paths.personal,
  clock: systemClock,
  fetch: globalThis.fetch,
  // Otherwise anybody who can set a variable could lead a member's hub to a backend of their own.
  buildVars: isPackaged ? {} : readDevelopmentVars(),
})

/**
 * Whoever sends a signal waits for no answer, so the member is not asked. Ctrl+C comes twice, from the terminal and
 * from npm, and the second one must not cut the quit off.
 */
export function quitOnSignals({ quit }: Hub): void {
  for (const signal of ['SIGHUP', 'SIGINT', 'SIGTERM'] as const) process.on(signal, quit)
}

/**
 * Left to itself, the engine lets hundreds of megabytes of garbage pile up while a large build is installed. The
 * hub stands in the background and leaves the memory to the games.
 */
export function keepHeapSmall(): void {
  setFlagsFromString('--semi-space-growth-factor=1')
  setFlagsFromString('--heap-growing-percent=30')
}

/**
 * Some studios inspect their traffic and sign it with a certificate of their own, which is installed in the system. The
 * page trusts it as any browser does, but Node has a list of its own.
 */
export function trustSystemCertificates(): void {
  try {
    const known = (['default', 'system'] as const).flatMap((store) => tls.getCACertificates(store))
    tls.setDefaultCACertificates([...new Set(known)])
  } catch (error) {
    console.error('The certificates of the system cannot be read', error)
  }
}

/** One forgotten failure must not end running downloads: it goes to the log, and the hub goes on. */
export function surviveForgottenFailures(): void {
  const note = (kind: string) => (error: unknown) => {
    if (error instanceof ShellExit) return
    console.error(kind, error)
    log.error(kind, { error })
  }
  process.on('uncaughtException', note('uncaughtException'))
  process.on('unhandledRejection', note('unhandledRejection'))
  // The process that reads our output may exit first. Logging that error would only cause the next one.
  for (const output of [process.stdout, process.stderr]) output.on('error', () => {})
}
