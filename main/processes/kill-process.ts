import type { NodePlatform } from '../../shared/frame/platforms.ts'
import { runToEnd } from './run.ts'

/** Asks a process and all that it started to end. Only Windows needs this beside the signal. */
export async function killProcess(pid: number, platform: NodePlatform): Promise<void> {
  if (platform === 'win32') await runToEnd('taskkill', ['/pid', String(pid), '/T'])
}
