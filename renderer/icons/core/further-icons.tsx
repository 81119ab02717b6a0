import { actions } from '../drawings/actions.ts'
import { arrows } from '../drawings/arrows.ts'
import { status } from '../drawings/status.ts'
import { things } from '../drawings/things.ts'
import { CoreIcon, icon, type IconProps } from './icon.tsx'

// The window's buttons
export const MaximizeIcon = icon(actions.maximize)
export const MinimizeIcon = icon(actions.minus)
export const MinimizeToTrayIcon = icon(actions.toTray)
export const RestoreIcon = icon(actions.restore)

// Fields and lists
export const FilterIcon = icon(actions.filter, { size: 16, isFixedSize: true, box: 16, paint: '#909BB0' })
export const MinusIcon = icon(actions.minusBlock, { size: 16, box: [16, 17] })
export const SearchIconOutline = icon(actions.search)
export const SearchInputIcon = icon(actions.search, { paint: 'white' })
export const TrashCanIcon = icon(actions.trash)

// Notices
export const ErrorIcon = icon(status.error, { size: 16, isFixedSize: true, box: 16, paint: 'white' })

export function WarningCircleIcon({ svgClassName, ...props }: IconProps & { svgClassName?: string }) {
  return <CoreIcon drawing={status.error} look={{ pictureClass: svgClassName }} {...props} />
}

export const CallStackIcon = icon(things.callStack)
export const CloudDownloadOutlinedIcon = icon(actions.cloudDownload)
export const OpenTabIcon = icon(arrows.external)
export const RestartIcon = icon(actions.restart)
export const TerminalIcon = icon(things.terminal)
