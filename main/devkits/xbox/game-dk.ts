/** The vendor's tools, which the member has installed. */
import { lstat } from 'node:fs/promises'
import path from 'node:path'

type GameDKTool = 'xbapp.exe' | 'xbconnect.exe' | 'xbDiagInfo.exe'

export const gameDkBinPath = (gamedkDir: string, tool: GameDKTool): string =>
  path.resolve(gamedkDir, 'bin', tool)

const isFile = async (place: string): Promise<boolean> =>
  (await lstat(place).catch(() => null))?.isFile() ?? false

/** Returns the folder if it contains all tools that the hub needs, otherwise null. */
export async function checkAndGetValidGameDKDir(gamedkDir: string | undefined): Promise<string | null> {
  if (!gamedkDir) return null
  const tools = (['xbconnect.exe', 'xbapp.exe'] as const).map((tool) => gameDkBinPath(gamedkDir, tool))
  const found = await Promise.all(tools.map(isFile))
  return found.every(Boolean) ? gamedkDir : null
}
