import os from 'node:os'

import { systemClock } from '../../shared/core/clock.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import type { Machine } from './hub.ts'
import { fileLoggerMain } from './logs/logs.ts'

/** The machine that this process really runs on. */
export const thisMachine = (): Machine => ({
  platform: process.platform as NodePlatform,
  arch: process.arch,
  env: process.env,
  homeDir: os.homedir(),
  clock: systemClock,
  fetch: globalThis.fetch,
})

/** One forgotten failure must not end running downloads: it goes to the log, and the hub goes on. */
export function surviveForgottenFailures(): void {
  const note = (kind: string) => (error: unknown) => {
    console.error(kind, error)
    fileLoggerMain({ scope: `[main.application] / ${kind}`, type: 'error', message: { error } })
  }
  process.on('uncaughtException', note('uncaughtException'))
  process.on('unhandledRejection', note('unhandledRejection'))
}
