/** The file extensions of entry points on each platform. */
import type { GamePlatformName } from '../api/builds/build-target.ts'

/**
 * Extensions need their dot and lower case, because the lookup compares them with a lowercased
 * ending. One extension may stand in several rows.
 */
export const PlatformExtensionPairs: readonly [GamePlatformName, readonly string[]][] = [
  ['windows', ['.exe', '.bat']],
  ['windows-server', ['.exe', '.bat']],
  ['ps4', ['.pkg']],
  ['ps5', ['.pkg']],
  ['xboxonegdk', ['.xvc']],
  ['xsx', ['.xvc']],
  ['linux', ['.sh']],
  ['linux-server', ['.sh']],
  ['nintendo-switch', ['.xci', '.nsp']],
  ['android', ['.apk']],
  ['ios', ['.ipa']],
  ['macos', ['.dmg', '.app', '.zip']],
]

/** The platforms by file extension, in the order of the table. */
const ExtensionToPlatformMap = new Map<string, GamePlatformName[]>()
// Turns the table around, so that ".exe" leads to "windows" and "windows-server".
for (const [platform, extensions] of PlatformExtensionPairs) {
  for (const extension of extensions) {
    const platforms = ExtensionToPlatformMap.get(extension) ?? []
    ExtensionToPlatformMap.set(extension, [...platforms, platform])
  }
}

/** Returns the extension with its dot. Names like ".env" have none. */
function extensionOf(filePath: string): string {
  // Accepts both kinds of slashes. Without this cut, the dot of a folder as in "run.v2/start"
  // would count as an extension. If there is no slash, -1 + 1 keeps the whole name.
  const name = filePath.slice(Math.max(filePath.lastIndexOf('/'), filePath.lastIndexOf('\\')) + 1)
  const dot = name.lastIndexOf('.')
  // Only the last dot counts: "Setup.v2.EXE" gives ".exe".
  return dot > 0 ? name.slice(dot).toLowerCase() : ''
}

/**
 * An unknown or absent extension gives an empty list, so callers need no check for undefined.
 */
const getMatchingPlatformOfFilePath = (filePath: string): readonly GamePlatformName[] =>
  ExtensionToPlatformMap.get(extensionOf(filePath)) ?? []

export const PlatformExtensionPairsHelper = {
  ExtensionToPlatformMap,
  getMatchingPlatformOfFilePath,
  isFilePathSupported: (filePath: string): boolean => ExtensionToPlatformMap.has(extensionOf(filePath)),
  matchFilePathToPlatform: (filePath: string, platform: GamePlatformName): boolean =>
    getMatchingPlatformOfFilePath(filePath).includes(platform),
}
