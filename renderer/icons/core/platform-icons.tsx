import { platforms } from '../drawings/platforms.ts'
import { icon } from './icon.tsx'

// Builds and devices
export const AndroidIcon = icon(platforms.phoneCamera)
export const EditorIcon = icon(platforms.editor, { isFixedSize: true, paint: '#909BB0' })
export const IOSIcon = icon(platforms.phoneNotch)
export const LinuxIcon = icon(platforms.linux)
export const LinuxServerIcon = icon(platforms.server)
export const MacOSIcon = icon(platforms.laptop)
export const NintendoIcon = icon(platforms.handheld)
export const PS4Icon = icon(platforms.pad)
export const PS5Icon = icon(platforms.pad)
export const WindowsServerIcon = icon(platforms.windowsServer, { isFixedSize: true })
export const XboxOneGDKIcon = icon(platforms.developmentConsole)
export const XboxOneIcon = icon(platforms.console)
export const XboxOneXIcon = icon(platforms.tower)
export const UnregisteredDevkitIcon = icon(platforms.unknownConsole, { size: 64 })

// Accounts
export const EpicIcon = icon(platforms.store)
export const PSNIcon = icon(platforms.padOnline)
export const SteamIcon = icon(platforms.steam, { box: 65 })
export const TXIcon = icon(platforms.tarvex)

// Engines
export const UE4Icon = icon(platforms.engine4)
export const UE5Icon = icon(platforms.engine5)
export const UnityIcon = icon(platforms.engineU)
