import { createElement } from 'react'
import type { ComponentType, ReactNode } from 'react'

import { XboxIcon } from '../../icons/app/app-icons.ts'
import {
  AndroidIcon,
  AppIcon,
  EditorIcon,
  GamePadIcon,
  IOSIcon,
  LinuxIcon,
  LinuxServerIcon,
  MacOSIcon,
  MonitorOutlineIcon,
  NintendoIcon,
  PS4Icon,
  PS5Icon,
  UE4Icon,
  UE5Icon,
  UnityIcon,
  WindowsIcon,
  WindowsServerIcon,
  XboxOneGDKIcon,
  XboxOneIcon,
  XboxOneXIcon,
} from '../../icons/core/core-icons.ts'
import { removeWhitespace } from '../helpers/helpers.ts'
import { isEditorPlatform, PLATFORM } from './platform-ids.ts'

type Icon = ComponentType<{ className?: string; size?: number }>

const buildIcons = new Map<string, Icon>([
  [PLATFORM.windowsServer, WindowsServerIcon],
  [PLATFORM.linuxServer, LinuxServerIcon],
  [PLATFORM.ue5, WindowsIcon],
  [PLATFORM.windows, WindowsIcon],
  [PLATFORM.xsx, XboxOneXIcon],
  [PLATFORM.xboxOneGdk, XboxOneGDKIcon],
  [PLATFORM.xboxOne, XboxOneIcon],
  [PLATFORM.xboxX, XboxIcon],
  [PLATFORM.linux, LinuxIcon],
  [PLATFORM.ps5, PS5Icon],
  [PLATFORM.ps4, PS4Icon],
  [PLATFORM.unknown, AppIcon],
  [PLATFORM.android, AndroidIcon],
  [PLATFORM.nintendoSwitch, NintendoIcon],
  [PLATFORM.macOS, MacOSIcon],
  [PLATFORM.iOS, IOSIcon],
])

interface PlatformIconProps {
  platform: string
  className?: string
}

/** The icon of a build platform. */
export function PlatformIcon({ platform, className }: PlatformIconProps): ReactNode {
  const otherIcon = isEditorPlatform(platform) ? EditorIcon : AppIcon
  return createElement(buildIcons.get(platform) ?? otherIcon, { className })
}

/** All consoles but the Switch share an icon. Platforms that are missing here get a screen. */
const symbols = new Map<string, Icon>([
  [PLATFORM.windowsServer, LinuxServerIcon],
  [PLATFORM.linuxServer, LinuxServerIcon],
  [PLATFORM.ps4, GamePadIcon],
  [PLATFORM.ps5, GamePadIcon],
  [PLATFORM.xboxOneGdk, GamePadIcon],
  [PLATFORM.xsx, GamePadIcon],
  [PLATFORM.nintendoSwitch, NintendoIcon],
  [PLATFORM.android, AndroidIcon],
  [PLATFORM.iOS, IOSIcon],
])

/** A plain icon in the colour of the surrounding text, beside the name of a platform or of something made for it. */
export const PlatformSymbol = ({ platform, size = 14 }: { platform: string; size?: number }): ReactNode =>
  createElement(symbols.get(platform) ?? MonitorOutlineIcon, { size })

/** Null for an engine or version without an icon. */
export function getEngineIcon(engineName: string, engineVersion: string): ReactNode {
  switch (removeWhitespace(engineName).toLowerCase()) {
    case 'unrealengine':
      if (engineVersion.startsWith('5')) return <UE5Icon />
      return engineVersion.startsWith('4') ? <UE4Icon /> : null
    case 'unity':
      return <UnityIcon />
    case 'ios':
      return <IOSIcon />
    default:
      return null
  }
}
