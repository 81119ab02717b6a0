import clsx from 'clsx'
import type { CSSProperties } from 'react'

import { icon } from '../core/icon.tsx'
import { actions } from '../drawings/actions.ts'
import { arrows } from '../drawings/arrows.ts'
import { people } from '../drawings/people.ts'
import { platformDrawings } from '../drawings/platforms.ts'
import { status } from '../drawings/status.ts'
import { things } from '../drawings/things.ts'
import type { Gradient } from '../picture.tsx'
import { AppIcon, appIcon, type AppIconProps } from './icon.tsx'
import { IconDirection, IconStyles } from './styles.ts'

const blue = '#4C93FF'
const cyanToMagenta: Gradient = { from: [3, 3], to: [21, 21], colours: ['#00F0FF', '#DB00FF'] }
const greenToBlue: Gradient = { from: [3, 3], to: [21, 21], colours: ['#00FF0A', '#0047FF'] }

interface HighlightProps extends AppIconProps {
  highlight?: boolean
}

interface DefaultColourProps extends AppIconProps {
  isUseDefaultColor?: boolean
}

// Arrows and carets
export const ArrowIcon = appIcon(arrows.right, { paint: blue })
export const ArrowIconWhite = appIcon(arrows.right, { paint: '#FFFFFF' })
export const ArrowLeftIcon = appIcon(arrows.left, { paint: blue, className: 'drawnLeft' })
export const ArrowLeftIconWhite = appIcon(arrows.left, { paint: '#FFFFFF', className: 'drawnLeft' })
export const CaretIconDown = appIcon(arrows.chevronDown, {
  size: 20,
  box: 20,
  paint: blue,
  className: 'drawnDown',
})
export const CaretIconUp = appIcon(arrows.chevronUp, { size: 20, box: 20, paint: blue, className: 'drawnUp' })
export const PolygonDownIcon = appIcon(arrows.triangleDown, {
  size: 16,
  box: 16,
  paint: blue,
  className: 'drawnDown',
})
export const PolygonRightIcon = appIcon(arrows.triangleRight, { size: 16, box: 16, paint: blue })

const CaretIconRight = appIcon(arrows.chevronRight, { paint: blue })

/** Renders nothing unless `direction` is up, down or right. */
export function CaretIcon({ direction, ...props }: AppIconProps & { direction?: IconDirection }) {
  if (direction === IconDirection.down) return <CaretIconDown {...props} />
  if (direction === IconDirection.up) return <CaretIconUp {...props} />
  if (direction === IconDirection.right) return <CaretIconRight {...props} />
  return null
}

export function ArrowDownIcon({ highlight, className, ...props }: HighlightProps) {
  const classes = clsx('drawnDown', highlight && IconStyles.highlight, className)
  return <AppIcon drawing={arrows.down} className={classes} {...props} />
}

// Actions
export const AddIconBlue = appIcon(actions.plus, { paint: blue })
export const CloseIcon = appIcon(actions.close)
export const CopyIcon = appIcon(actions.copy)
export const CopyIconOutline = appIcon(actions.copy, { size: [15, 18], box: [15, 18], paint: blue })
export const DownloadIcon = appIcon(actions.download, { className: 'text-default' })
export const GamePlayIcon = appIcon(actions.play)
export const LogoutIcon = appIcon(actions.logout, { paint: 'white' })
export const PasswordInputHideIcon = appIcon(things.eyeOff)
export const PasswordInputShowIcon = appIcon(things.eye)
export const RefreshIcon = appIcon(actions.refresh)
export const SearchIcon = appIcon(actions.search)
export const SettingIcon = appIcon(things.gear)
export const UpdateCircleIcon = appIcon(actions.updateDisc, { paint: '#F1A20A' })
export const UpdateIcon = appIcon(actions.update, { paint: '#687792' })
export const UploadSingleBuildIcon = appIcon(actions.uploadBuild)
export const VerticalEllipsisIcon = icon(actions.moreDown, { isFixedSize: true, paint: blue })

/** Three dots. They are blue, or white if `fill` has any value. */
export function ActionIcon({ fill, ...props }: AppIconProps & { fill?: string | boolean | null }) {
  return <AppIcon drawing={actions.more} look={{ paint: fill ? 'white' : blue }} {...props} />
}

export function AutoDownloadIcon({ isUseDefaultColor = true, ...props }: DefaultColourProps) {
  const className = isUseDefaultColor ? 'text-lime-60' : undefined
  return <AppIcon drawing={actions.autoDownload} look={{ className }} {...props} />
}

/** Ignores other props such as `onClick`, so that a click on the tick reaches its row. */
export function CheckIcon({
  className,
  style,
  size = 16,
}: {
  className?: string
  style?: CSSProperties
  size?: number
}) {
  return <AppIcon drawing={actions.check} className={className} style={style} size={size} />
}

export function EditIcon({ highlight, className, ...props }: HighlightProps) {
  const classes = clsx(IconStyles.grey, highlight && IconStyles.highlight, className)
  return <AppIcon drawing={actions.editSolid} className={classes} {...props} />
}

export function EditOutlineIcon({ highlight, className, ...props }: HighlightProps) {
  const classes = clsx(IconStyles.grey, highlight && IconStyles.highlight, className)
  return <AppIcon drawing={actions.edit} className={classes} {...props} />
}

// Notices
export const CheckCircleIcon = appIcon(status.passed)
export const ErrorStrokeIcon = appIcon(status.error)
export const LightBulbIcon = appIcon(status.bulb)
export const NotificationErrorIcon = appIcon(status.failed, { paint: 'var(--bad)' })
export const NotificationNormalIcon = appIcon(status.info, { paint: 'var(--text-muted)' })
export const NotificationSuccessIcon = appIcon(status.passed, { paint: 'var(--ok)' })
export const WarningIcon = appIcon(status.warningSolid)
export const WarningOutlineIcon = appIcon(status.warning)

export function InfoIcon({ isUseDefaultColor = true, ...props }: DefaultColourProps) {
  const className = isUseDefaultColor ? 'text-[#687792]' : undefined
  return <AppIcon drawing={status.info} look={{ className }} {...props} />
}

// Places, people and things
export const ActivityIcon = appIcon(things.pulse)
export const ClockIcon = icon(things.clock)
export const ColoredDashboardMenuIcon = appIcon(things.gauge, { paint: greenToBlue })
export const ColoredGameMenuIcon = appIcon(things.game, { paint: cyanToMagenta })
export const ConsoleManagerIconColor = appIcon(platformDrawings.pad, { paint: cyanToMagenta })
export const ConsoleManagerIconMono = appIcon(platformDrawings.pad)
export const DashboardIcon = appIcon(things.gauge, { paint: 'white' })
export const DeviceGroupIcon = icon(things.devices, { className: 'text-[#DDDDDE]' })
export const DeviceIcon = icon(platformDrawings.pad, { className: 'text-[#DDDDDE]' })
export const GameIcon = appIcon(things.game)
export const NimbrelIcon = appIcon(platformDrawings.nimbrel)
export const UserChannelIcon = appIcon(people.avatar, { size: 32, box: 32 })
export const UserIcon = appIcon(people.userRing, { paint: 'white' })

// Platforms
export const PlaystationIcon = appIcon(platformDrawings.pad)
export const WindowsIcon = appIcon(platformDrawings.windows)
export const XboxIcon = appIcon(platformDrawings.console)
export const XboxIcon64 = appIcon(platformDrawings.console, { size: 64 })
export const XboxSXIcon = appIcon(platformDrawings.towers)
export const XboxSXIcon64 = appIcon(platformDrawings.towers, { size: 64 })
