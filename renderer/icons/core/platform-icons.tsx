/*
 * Pairs the drawings of devices, account services and engines with components made by `icon()`.
 * Entries without a look take 24 pixels and leave the paint to the drawing or the caller.
 */
import { platformDrawings } from '../drawings/platforms.ts'
import { icon } from './icon.tsx'

// Builds and devices
export const AndroidIcon = icon(platformDrawings.phoneCamera)
/**
 * A fixed size without a `size` in the look means 24 pixels, so a caller can change the colour but
 * not the size.
 */
export const EditorIcon = icon(platformDrawings.editor, { isFixedSize: true, paint: '#909BB0' })
export const IOSIcon = icon(platformDrawings.phoneNotch)
export const LinuxIcon = icon(platformDrawings.linux)
export const LinuxServerIcon = icon(platformDrawings.server)
export const MacOSIcon = icon(platformDrawings.laptop)
export const NintendoIcon = icon(platformDrawings.handheld)
/**
 * This icon and the next share the gamepad drawing and look the same, so a label has to tell them
 * apart.
 */
export const PS4Icon = icon(platformDrawings.pad)
export const PS5Icon = icon(platformDrawings.pad)
export const WindowsServerIcon = icon(platformDrawings.windowsServer, { isFixedSize: true })
export const XboxOneGDKIcon = icon(platformDrawings.developmentConsole)
export const XboxOneIcon = icon(platformDrawings.console)
export const XboxOneXIcon = icon(platformDrawings.tower)
/**
 * The 64 is a default and gives way to a `size` prop.
 */
export const UnregisteredDevkitIcon = icon(platformDrawings.unknownConsole, { size: 64 })

// Accounts
export const EpicIcon = icon(platformDrawings.store)
export const PSNIcon = icon(platformDrawings.padOnline)
export const SteamIcon = icon(platformDrawings.steam, { box: 65 })
export const TXIcon = icon(platformDrawings.tarvex)

// Engines
export const UE4Icon = icon(platformDrawings.engine4)
export const UE5Icon = icon(platformDrawings.engine5)
export const UnityIcon = icon(platformDrawings.engineU)
