import { utilityProcess } from 'electron'
import type { ScriptProcess } from '../shell.ts'

/**
 * Uses a utility process, so that the hub can be shipped without Electron's mode as plain Node. That mode would let
 * any script borrow the hub's rights.
 */
export function startElectronScript(runner: string, source: string, args: readonly string[]): ScriptProcess {
  const child = utilityProcess.fork(runner, [source, ...args], { serviceName: 'Hub script' })
  return {
    send: (message) => child.postMessage(message),
    onMessage: (listener) => void child.on('message', listener),
    onEnd: (listener) => void child.once('exit', () => listener()),
    kill: () => void child.kill(),
  }
}
