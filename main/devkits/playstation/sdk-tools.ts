/** The tools of both consoles are in one folder, with a subfolder for each console. */
import { lstat } from 'node:fs/promises'
import path from 'node:path'

export interface SDKTools {
  /** Manages devkits. */
  ctrl: string
  /** Runs a game, and ends together with it. */
  run: string
  /** Reads packages. */
  pubCmd: string
}

export function findTools(sdkDir: string, folder: 'Orbis' | 'Prospero'): SDKTools {
  const tool = (part: string, name: string) =>
    path.resolve(sdkDir, folder, 'Tools', part, 'bin', `${folder.toLowerCase()}-${name}.exe`)
  return {
    ctrl: tool('Target Manager Server', 'ctrl'),
    run: tool('Target Manager Server', 'run'),
    pubCmd: tool('Publishing Tools', 'pub-cmd'),
  }
}

const look = (place: string) => lstat(place).catch(() => null)
const isFile = async (place: string) => (await look(place))?.isFile() ?? false

/** Reports which parts exist, in this order: the folder, `ctrl`, `run` and `pubCmd`. */
export async function lookForTools(
  sdkDir: string,
  { ctrl, run, pubCmd }: SDKTools,
): Promise<[boolean, boolean, boolean, boolean]> {
  const hasFolder = (await look(sdkDir)) !== null
  return [hasFolder, ...(await Promise.all([isFile(ctrl), isFile(run), isFile(pubCmd)]))]
}
