/** Starts programs that live on after the hub: installers and what belongs to them. */
import { spawn } from 'node:child_process'
import path from 'node:path'

import { readVariable } from '../read-variable.ts'

export interface DetachedOptions {
  env: Record<string, string | undefined>
  /** For command shells, which would open a window of their own. */
  isHidden?: boolean
  /** Hands the arguments over as they are written. Only Windows joins them to one line. */
  isVerbatim?: boolean
}

/** Resolves once the program runs, and rejects when it can't be started. */
export function startDetached(
  program: string,
  args: readonly string[],
  { env, isHidden = false, isVerbatim = false }: DetachedOptions,
): Promise<void> {
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, {
      env,
      // Windows can't remove a folder in which a program works, such as the version that is replaced.
      cwd: path.dirname(program),
      detached: true,
      stdio: 'ignore',
      windowsHide: isHidden,
      windowsVerbatimArguments: isVerbatim,
    })
    child.once('error', reject)
    child.once('spawn', () => {
      child.unref()
      resolve()
    })
  })
}

/** A script needs its shell. With "/s" the shell takes off the outer quotes and leaves the inner ones. */
export function startScript(
  script: string,
  files: readonly string[],
  env: DetachedOptions['env'],
): Promise<void> {
  const line = [script, ...files].map((part) => `"${part}"`).join(' ')
  const shell = readVariable(env, 'ComSpec') ?? 'cmd.exe'
  return startDetached(shell, ['/d', '/s', '/c', `"${line}"`], { env, isHidden: true, isVerbatim: true })
}
