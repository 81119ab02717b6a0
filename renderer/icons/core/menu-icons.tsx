/*
 * Makes the icons of the menus and sidebars, which show their state through colour. `colouredIcon`
 * paints a drawing with a gradient, `menuIcon` joins a plain and a coloured component into one
 * that chooses by `type`, and `sidebarIcon` switches between grey and a gradient with a flag.
 * These factories belong at module level: called during a render, they would create a new
 * component type each time and React would mount the icon anew.
 */
import { actions } from '../drawings/actions.ts'
import { platformDrawings } from '../drawings/platforms.ts'
import { people } from '../drawings/people.ts'
import { status } from '../drawings/status.ts'
import { things } from '../drawings/things.ts'
import { withExternalMark } from '../external-mark.ts'
import type { Drawing, Gradient } from '../picture.tsx'
import { CoreIcon, icon, type IconProps } from './icon.tsx'
import { IconTypes } from './types.ts'

/**
 * The edges of the area that the gradients run across, in units of the drawing. The order is top,
 * right, bottom, left, but points are written as x, then y: `[left, top]` is [3, 3] and `[right,
 * bottom]` is [21, 21].
 */
const [top, right, bottom, left] = [3, 21, 21, 3]
const tealToGold: Gradient = { from: [left, top], to: [right, bottom], colours: ['#00B4B4', '#E4B200'] }
const greenToBlue: Gradient = { from: [12, top], to: [left, bottom], colours: ['#5BFF62', '#0085FF'] }
const leafToBlue: Gradient = { from: [right, top], to: [left, bottom], colours: ['#6FE75B', '#0057FF'] }
const cyanToMagenta: Gradient = { from: [left, top], to: [right, bottom], colours: ['#00F0FF', '#DB00FF'] }
const cyanToBlue: Gradient = { from: [right, top], to: [left, bottom], colours: ['#00FFFF', '#0047FF'] }

type ClassOnly = Pick<IconProps, 'className'>
type MenuIconProps = Pick<IconProps, 'className' | 'size'> & { type?: IconTypes }

/**
 * The size is fixed and the look names none, so the result is 24 pixels whatever `size` says. The
 * gradient is a `paint`, so it stays when `isUseDefaultColor` is false; only a `color` replaces
 * it.
 */
function colouredIcon(drawing: Drawing, paint: Gradient) {
  return icon(drawing, { paint, isFixedSize: true })
}

/** An icon of the types "stroke" and "colored". It renders nothing for "filled". */
function menuIcon(
  Stroke: (props: IconProps) => React.ReactNode,
  Colored: (props: ClassOnly) => React.ReactNode,
) {
  // A missing `type` means "stroke". `size` goes to the stroke icon alone, as `ClassOnly` doesn't
  // accept it, so with `size={16}` the entry has 16 pixels as "stroke" and 24 as "colored" when it
  // is made with `colouredIcon`.
  return function MenuIcon({ type = IconTypes.stroke, className, size }: MenuIconProps) {
    if (type === IconTypes.stroke) return <Stroke className={className} size={size} />
    if (type === IconTypes.colored) return <Colored className={className} />
    return null
  }
}

// The hub's menu
export const GamePadIcon = icon(platformDrawings.pad)
export const ListIcon = icon(things.layers)
export const LockAccessIcon = icon(status.key)

// The health menu
export const OriginalChangelistIcon = icon(things.changes)
export const ColoredChangelistIcon = colouredIcon(things.changes, tealToGold)
export const ChangelistIcon = menuIcon(OriginalChangelistIcon, ColoredChangelistIcon)

export const StrokeDashboardIcon = icon(things.gauge)
export const ColoredDashboardIcon = colouredIcon(things.gauge, greenToBlue)
export const DashboardIcon = menuIcon(StrokeDashboardIcon, ColoredDashboardIcon)

/**
 * The stroke gear has its own white, while the other stroke icons here leave the paint open.
 */
export const SettingSidebarIcon = menuIcon(
  icon(things.gear, { paint: 'white' }),
  colouredIcon(things.gear, leafToBlue),
)
export const CrashIcon = menuIcon(icon(things.crash), colouredIcon(things.crash, cyanToMagenta))
export const PlaytestSidebarIcon = menuIcon(icon(things.playtest), colouredIcon(things.playtest, tealToGold))
export const WarningSidebarIcon = menuIcon(icon(status.warning), colouredIcon(status.warning, tealToGold))
export const LineChartOutlinedIcon = icon(things.lineChart)
export const MonitorOutlineIcon = icon(platformDrawings.screen)

export const GameIcon = icon(things.game)
export const ColoredGameMenuIcon = colouredIcon(things.game, cyanToMagenta)

// The outer sidebar
interface SidebarIconProps extends IconProps {
  /** The look of a selected or hovered entry. */
  isUseGradientColor?: boolean
  /** Marks an entry that opens outside the hub with a small arrow. */
  isExternal?: boolean
}

/**
 * The marked drawing is made once for each icon, outside the component, so renders reuse the same
 * object instead of building it again.
 */
function sidebarIcon(drawing: Drawing) {
  const externalDrawing = withExternalMark(drawing)
  return function SidebarIcon({ isUseGradientColor, isExternal, ...props }: SidebarIconProps) {
    // The grey class stays on the wrapper even with the gradient. The gradient still reaches the
    // picture, because the look has no `defaultPaint` that would come before `paint`. A `color`
    // prop comes before both.
    const look = { defaultClass: 'text-[#909BB0]', paint: isUseGradientColor ? cyanToBlue : undefined }
    return <CoreIcon drawing={isExternal ? externalDrawing : drawing} look={look} {...props} />
  }
}

export const AccountIcon = sidebarIcon(people.users)
export const GearIcon = sidebarIcon(things.gear)
export const HealthIcon = sidebarIcon(things.pulse)
export const HubIcon = sidebarIcon(things.hub)

// The sidebar of the settings
export const AiAppsIcon = icon(things.assistant)
export const BoxArrowDownIcon = icon(actions.intoBox)
export const PuzzlePieceIcon = icon(things.puzzle)
export const SlidersIcon = icon(things.sliders)
