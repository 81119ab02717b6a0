import os from 'node:os'
import tls from 'node:tls'
import { setFlagsFromString } from 'node:v8'

import { systemClock } from '../../shared/core/clock.ts'
import { decodeJson, dictionary, text } from '../../shared/core/codec.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import { ShellExit } from '../shell/common/shell-exit.ts'
import type { Shell } from '../shell/shell.ts'
import type { Hub, Machine } from './hub.ts'
import { applicationLog } from './logs/application-log.ts'

/** JSON with build values to replace. `npm start` uses it to open the hub on a studio of its own. */
const DEVELOPMENT_VARS = 'HUB_BUILD_VARS'

function readDevelopmentVars(): Record<string, string> {
  return decodeJson(dictionary(text), process.env[DEVELOPMENT_VARS] ?? '') ?? {}
}

/** The real machine, on which this process runs. */
export const thisMachine = ({ isPackaged, paths }: Pick<Shell, 'isPackaged' | 'paths'>): Machine => ({
  platform: process.platform as NodePlatform,
  arch: process.arch,
  // The page needs the host name, which only some systems set in the environment.
  env: { HOSTNAME: os.hostname(), ...process.env },
  homeDir: os.homedir(),
  personalFolders: paths.personal,
  clock: systemClock,
  fetch: globalThis.fetch,
  // An installed hub ignores the variable. Otherwise anybody who can set it could connect the hub to their own
  // backend.
  buildVars: isPackaged ? {} : readDevelopmentVars(),
})

/**
 * Quits without asking the member, since the sender of a signal does not wait for an answer. Ctrl+C arrives twice,
 * from the terminal and from npm, and the second signal must not interrupt the quit.
 */
export function quitOnSignals({ quit }: Hub): void {
  for (const signal of ['SIGHUP', 'SIGINT', 'SIGTERM'] as const) process.on(signal, quit)
}

/**
 * By default, V8 lets hundreds of megabytes of garbage pile up while a large build is installed. The hub runs in the
 * background and leaves the memory to the games.
 */
export function keepHeapSmall(): void {
  setFlagsFromString('--semi-space-growth-factor=1')
  setFlagsFromString('--heap-growing-percent=30')
}

/**
 * Some studios inspect their traffic and sign it with their own certificate, which is installed in the system. The
 * page trusts it like any browser, but Node has its own list.
 */
export function trustSystemCertificates(): void {
  try {
    const known = (['default', 'system'] as const).flatMap((store) => tls.getCACertificates(store))
    tls.setDefaultCACertificates([...new Set(known)])
  } catch (error) {
    console.error('The certificates of the system cannot be read', error)
  }
}

/** A single unhandled error must not end running downloads. It is logged, and the hub keeps running. */
export function logUnhandledErrors(): void {
  const note = (kind: string) => (error: unknown) => {
    if (error instanceof ShellExit) return
    console.error(kind, error)
    applicationLog.error(kind, { error })
  }
  process.on('uncaughtException', note('uncaughtException'))
  process.on('unhandledRejection', note('unhandledRejection'))
  // The process that reads our output may exit first. Logging the resulting error would only cause the next one.
  for (const output of [process.stdout, process.stderr]) output.on('error', () => {})
}
