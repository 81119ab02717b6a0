/** Starts programs that keep running after the hub has ended: installers and their scripts. */
import { spawn } from 'node:child_process'
import path from 'node:path'

import { readVariable } from '../read-variable.ts'

export interface DetachedOptions {
  env: Record<string, string | undefined>
  /** For command shells, which would otherwise open a window. */
  isHidden?: boolean
  /** Passes the arguments exactly as they are written. Matters only on Windows, which joins them into one line. */
  isVerbatim?: boolean
}

/** Resolves once the program runs, and rejects when it cannot be started. */
export function startDetached(
  program: string,
  args: readonly string[],
  { env, isHidden = false, isVerbatim = false }: DetachedOptions,
): Promise<void> {
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, {
      env,
      // Windows cannot remove the working folder of a running program, which could be that of the replaced version.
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

/** Starts a script in the command shell. With "/s" the shell strips the outer quotes and keeps the inner ones. */
export function startScript(
  script: string,
  files: readonly string[],
  env: DetachedOptions['env'],
): Promise<void> {
  const line = [script, ...files].map((part) => `"${part}"`).join(' ')
  const shell = readVariable(env, 'ComSpec') ?? 'cmd.exe'
  return startDetached(shell, ['/d', '/s', '/c', `"${line}"`], { env, isHidden: true, isVerbatim: true })
}
