import { spawn } from 'node:child_process'
import type { ScriptProcess } from '../shell.ts'

/** For shells that run as a plain Node program. */
export function startNodeScript(source: string, args: readonly string[]): ScriptProcess {
  const child = spawn(process.execPath, ['-e', source, ...args], {
    stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
  })
  return {
    send: (message) => void child.send(message as object, () => {}),
    onMessage: (listener) => void child.on('message', listener),
    onEnd(listener) {
      child.once('exit', listener)
      child.once('error', listener)
    },
    kill: () => void child.kill('SIGKILL'),
  }
}
