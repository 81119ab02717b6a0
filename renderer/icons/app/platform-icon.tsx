import {
  AndroidIcon,
  IOSIcon,
  LinuxIcon,
  LinuxServerIcon,
  MacOSIcon,
  NintendoIcon,
} from '../core/core-icons.ts'
import { PlaystationIcon, WindowsIcon, XboxIcon, XboxSXIcon } from './drawn-icons.tsx'

/** The icon of a game platform. Renders nothing for an unknown platform. */
export function PlatformIcon({ platform, className }: { platform: string; className?: string }) {
  switch (platform) {
    case 'windows':
    case 'windows-server':
      return <WindowsIcon className={className} />
    case 'linux-server':
      return <LinuxServerIcon className={className} />
    case 'linux':
      return <LinuxIcon className={className} />
    case 'xboxonegdk':
      return <XboxIcon className={className} />
    case 'xsx':
      return <XboxSXIcon className={className} />
    case 'ps4':
    case 'ps5':
      return <PlaystationIcon className={className} />
    case 'android':
      return <AndroidIcon className={className} />
    case 'nintendo-switch':
      return <NintendoIcon className={className} />
    case 'macos':
      return <MacOSIcon className={className} />
    case 'ios':
      return <IOSIcon className={className} size={24} />
    default:
      return null
  }
}
