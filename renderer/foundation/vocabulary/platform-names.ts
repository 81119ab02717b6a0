const displayNames = new Map([
  ['windows-server', 'Windows (Server)'],
  ['windows', 'Windows'],
  ['linux-server', 'Linux (Server)'],
  ['linux', 'Linux'],
  ['xsx', 'Xbox Series X'],
  ['xboxonegdk', 'Xbox One'],
  ['ps5', 'PlayStation 5'],
  ['ps4', 'PlayStation 4'],
  ['android', 'Android'],
  ['nintendo-switch', 'Nintendo Switch'],
  ['macos', 'macOS'],
  ['ios', 'iOS'],
])

/** A platform's display name. Any other text is returned unchanged. */
export const transformPlatformName = (platform: string): string => displayNames.get(platform) ?? platform
