/*
 * Builds the general set of icons by pairing drawings with looks. Where a fixed look is enough,
 * `icon()` creates the component once at load time, so React sees the same component type on each
 * render. The hand-written functions exist where a prop selects the drawing or look, changes a
 * default, or has another name than in `CoreIcon`. They take such props out and spread the rest
 * last, so a caller's remaining props win over the values set before them.
 */
import { actions } from '../drawings/actions.ts'
import { arrows } from '../drawings/arrows.ts'
import { people } from '../drawings/people.ts'
import { platformDrawings } from '../drawings/platforms.ts'
import { status } from '../drawings/status.ts'
import { things } from '../drawings/things.ts'
import { Picture } from '../picture.tsx'
import { CoreIcon, icon, type IconProps } from './icon.tsx'
import { IconTypes } from './types.ts'

/**
 * The opacity is part of the colour, so it holds without the `opacity` of a look. The drawings of
 * actions have their own constant with the same value, which doesn't follow a change here.
 */
const softWhite = 'rgb(255 255 255 / 0.85)'

// Arrows and links
export const ArrowDownIcon = icon(arrows.chevronDown, { defaultPaint: softWhite })
export const ArrowRightBoldIcon = icon(arrows.boldChevronRight, { paint: '#D9DADB' })
/**
 * Uses the chevron that fills more of its 24 unit grid, because at 10 pixels the usual one would
 * be tiny. A `size` prop still replaces the 10.
 */
export const ArrowRightIcon = icon(arrows.largeChevronRight, { size: 10, box: 10, defaultPaint: 'white' })
export const ArrowRightSolidIcon = icon(arrows.triangleRight, { paint: 'white' })
export const ArrownDownSolidIcon = icon(arrows.triangleDown)
export const DIrectionBackCircleIcon = icon(arrows.discLeft, { defaultClass: 'text-[#DBDBDB]' })
/**
 * A `className` in the look is added in any case. The `defaultClass` of the circle icon above
 * disappears when `isUseDefaultColor` is false.
 */
export const DirectionBackIcon = icon(arrows.chevronLeft, { className: 'text-[#20314A]' })
export const DirectionNextCircleIcon = icon(arrows.discRight, { defaultClass: 'text-[#D9D9D9]' })
export const DirectionNextIcon = icon(arrows.chevronRight, { className: 'text-[#20314A]' })
export const DirectionDoubleBackIcon = icon(arrows.chevronsLeft)
export const DirectionDoubleNextIcon = icon(arrows.chevronsRight)
export const ExternalLinkIcon = icon(arrows.external)
export const LinkVariantIcon = icon(actions.link)
export const LockedLinkIcon = icon(actions.lockedLink)

/** The arrow of a select box. It has no wrapper element. */
export function SelectArrowIcon() {
  // Goes straight to `Picture`, so nothing from `CoreIcon` applies: there are no props, no default
  // size of 24 and no class from the caller.
  return <Picture drawing={arrows.wideChevronDown} size={[12, 8]} box={[12, 8]} paint={softWhite} />
}

// Notices and status
export const ExclamationMarkIcon = icon(status.exclamation)
/**
 * The three status icons share one dot and differ only in `paint`. Green and red follow CSS
 * variables, so they need `--ok` and `--bad` to be defined where the icon is shown; yellow is a
 * fixed value.
 */
export const GreenStatusIcon = icon(status.dot, { paint: 'var(--ok)' })
export const HelpIcon = icon(status.question)
export const InfoCircleIcon = icon(status.info)
export const InfoCircleSolidIcon = icon(status.infoDisc)
export const LockIcon = icon(status.lock)
export const NotificationIcon = icon(status.bell)
export const QuestionCircleIcon = icon(status.question)
export const RedStatusIcon = icon(status.dot, { paint: 'var(--bad)' })
export const WhatsNewIcon = icon(status.gift)
export const YellowStatusIcon = icon(status.dot, { paint: '#F6AF27' })

/**
 * Only "filled" selects the solid triangle. "stroke", "colored" and a missing type all give the
 * outline, unlike the menu icons, which render nothing for "filled".
 */
export function WarningIcon({ type, ...props }: IconProps & { type?: IconTypes }) {
  const drawing = type === IconTypes.filled ? status.warningSolid : status.warning
  return <CoreIcon drawing={drawing} look={{ defaultClass: 'text-warning' }} {...props} />
}

/** A "no entry" sign. */
export function StopIcon({ type = 'normal', size = 20, ...props }: IconProps & { type?: string }) {
  // Only the exact string "medium" takes the first branch. Any other value, such as "large", falls
  // through to the normal look without an error, because `type` is a plain string. Both branches
  // start from 20 pixels instead of the 24 of `CoreIcon`, so "medium" changes the box and the red,
  // not the size.
  return type === 'medium' ? (
    <CoreIcon
      drawing={actions.stop}
      look={{ box: 14, defaultClass: 'text-dust-red-6' }}
      size={size}
      {...props}
    />
  ) : (
    <CoreIcon drawing={actions.stop} look={{ box: 20, defaultClass: 'text-red-60' }} size={size} {...props} />
  )
}

// Actions
export const AddSolidIcon = icon(actions.plusBlock, { size: 16, box: [16, 17] })
export const AntiAutoDeleteIcon = icon(status.shield)
export const CloseIconSolid = icon(actions.closeDisc)
export const CopyCircleIcon = icon(actions.copyRing)
export const CopyIcon = icon(actions.copy, { defaultClass: 'text-white' })
export const DownloadIcon = icon(actions.download)
export const EditCirlceIcon = icon(actions.editRing)
export const EditIcon = icon(actions.edit)
export const EllipseCircleIcon = icon(actions.moreRing)
export const EllipsesIcon = icon(actions.more)
export const EyeIcon = icon(things.eye)
/**
 * The size is a pair, which the numeric `size` prop can't express. It is fixed, so a single number
 * from a caller can't replace the 8 by 6 shape.
 */
export const MiniCheckIcon = icon(actions.smallCheck, { size: [8, 6], isFixedSize: true, box: [8, 6] })
export const PaperAeroplaneIcon = icon(actions.send)
export const PauseIcon = icon(actions.pause, { size: 14, box: [11, 13], paint: 'white' })
export const PlayIcon = icon(actions.play)
export const PlusIcon = icon(actions.plus)
export const SendIcon = icon(arrows.right)
export const SettingIcon = icon(things.gear)
export const ShareIcon = icon(actions.share)

/**
 * Reverses the usual default: `CoreIcon` treats a missing `isUseDefaultColor` as true, but this
 * icon passes false. The cross therefore gets `text-white/85` only when a caller asks for it with
 * true. Dropping the default value here would turn the class on for all callers that don't set the
 * prop.
 */
export function CloseIcon({ isUseDefaultColor = false, ...props }: IconProps) {
  const look = { box: 32, defaultClass: 'text-white/85' }
  return (
    <CoreIcon
      drawing={actions.closeOverShadow}
      look={look}
      isUseDefaultColor={isUseDefaultColor}
      {...props}
    />
  )
}

// People
export const EditMembersIcon = icon(people.editUser)
export const PlayersIcon = icon(people.users)
export const TeamOutlineIcon = icon(people.team)
export const UserGroupIcon = icon(people.users)
export const UserIcon = icon(people.user)

/**
 * `isDefaultColor` is another name for `isUseDefaultColor`. When it is missing, undefined is
 * passed and `CoreIcon` falls back to true, so the grey class is added. If a caller gives both,
 * `isUseDefaultColor` wins, because it arrives with the spread at the end.
 */
export function AddUserIcon({ isDefaultColor, ...props }: IconProps & { isDefaultColor?: boolean }) {
  const look = { defaultClass: 'text-[#DBDBDB]' }
  return <CoreIcon drawing={people.addUser} look={look} isUseDefaultColor={isDefaultColor} {...props} />
}

// Things
export const AppIcon = icon(platformDrawings.application, { paint: 'white' })
export const BuildChannelIcon = icon(things.channelBuild)
export const BuildIcon = icon(things.build)
export const ChannelAddIcon = icon(things.channelAdd)
export const ClockCircleIcon = icon(things.clock)
export const DistributionIcon = icon(things.distribution)
/**
 * The 0.85 is the default for `strokeOpacity`. A caller's value replaces it rather than being
 * multiplied with it, and 0 counts as a value.
 */
export const DriveIcon = icon(things.drive, { box: [25, 24], paint: 'white', opacity: 0.85 })
export const FeatureIcon = icon(things.discover)
export const FlatPlatformIcon = icon(things.layers, { paint: softWhite })
export const GlobeIcon = icon(things.globe)
export const HomeIcon = icon(things.home, { defaultClass: 'text-white' })
export const InboxIcon = icon(things.inbox)
export const LogIcon = icon(things.log)
export const MessageIcon = icon(things.message)
export const PlaytestIcon = icon(things.playtest)
export const PostBoxIcon = icon(things.letter)
export const SpeechBallonIcon = icon(things.message, { size: 16, box: [16, 17] })
export const StorageIcon = icon(things.storage)
export const TablerCardsIcon = icon(things.cards)
export const TablersCardsBoldIcon = icon(things.cardsSolid)
export const VideoIcon = icon(things.video, { size: 16, box: 16, paint: softWhite })

export function CalendarIcon({ isDefaultColor, ...props }: IconProps & { isDefaultColor?: boolean }) {
  return <CoreIcon drawing={things.calendar} isUseDefaultColor={isDefaultColor} {...props} />
}

// Other companies: simple symbols, some in the company's colours
export const JiraIcon = icon(platformDrawings.jira)
export const SolstenIcon = icon(platformDrawings.solsten)
export const SlackCircleIcon = icon(things.hashRing)
export const SlackIcon = icon(things.hash)
export const WindowsIcon = icon(platformDrawings.windows)
