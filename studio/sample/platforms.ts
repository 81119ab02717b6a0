/** The platform of the current machine. Its builds can be installed and played wherever the studio runs. */
export const hostPlatform = { win32: 'windows', darwin: 'macos' }[process.platform as string] ?? 'linux'
