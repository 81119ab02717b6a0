import { Enum } from '../../../shared/core/enum.ts'

/** Ids of the build platforms. */
export const PLATFORM = {
  editor: 'editor',
  windows: 'windows',
  linux: 'linux',
  xboxX: 'xbox_x',
  xsx: 'xsx',
  xboxOneGdk: 'xboxonegdk',
  xboxOne: 'xboxone',
  ps5: 'ps5',
  ps4: 'ps4',
  windowsServer: 'windows-server',
  linuxServer: 'linux-server',
  unknown: 'unknown',
  ue5: 'windows-editor-ue5',
  android: 'android',
  nintendoSwitch: 'nintendo-switch',
  macOS: 'macos',
  iOS: 'ios',
} as const

/** Architectures of the builds that the hub can run. */
export const NMLArchs = Enum('x64', 'arm64')

export const isEditorPlatform = (platform: string): boolean => platform.toLowerCase().includes('editor')
