/*
 * Binds drawings to components for window buttons, fields, notices and messages. Most of them come
 * from `icon()`, which runs once when the module loads and returns a component that passes its
 * props on to `CoreIcon`. Where a look is given, it sets defaults that the caller's props may
 * replace, unless the size is fixed.
 */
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
/**
 * The 16 is only a default, because the size isn't fixed: `size={20}` gives 20. The filter icon
 * above stays at 16 whatever is passed.
 */
export const MinusIcon = icon(actions.minusBlock, { size: 16, box: [16, 17] })
export const SearchIconOutline = icon(actions.search)
/**
 * The same drawing as the outline icon, but with a `paint`. `isUseDefaultColor={false}` doesn't
 * remove this white, only the `color` prop replaces it.
 */
export const SearchInputIcon = icon(actions.search, { paint: 'white' })
export const TrashCanIcon = icon(actions.trash)

// Notices
export const BoltIcon = icon(status.bolt)
export const ErrorIcon = icon(status.failed, { size: 16, isFixedSize: true, box: 16, paint: 'white' })

/**
 * `svgClassName` goes to the SVG through the look, while `className` goes to the wrapper. It must
 * be taken out of `props`, since `CoreIcon` only knows it as `pictureClass`.
 */
export function WarningCircleIcon({ svgClassName, ...props }: IconProps & { svgClassName?: string }) {
  return <CoreIcon drawing={status.error} look={{ pictureClass: svgClassName }} {...props} />
}

// Builds, files and messages
export const AutoPlayIcon = icon(actions.autoPlay)
export const BarsIcon = icon(things.bars)
export const BookIcon = icon(things.book)
export const CodeIcon = icon(things.code)
export const DeployIcon = icon(actions.deploy)
export const DislikeIcon = icon(actions.dislike)
export const ExpandIcon = icon(actions.expand)
export const FolderIcon = icon(things.folder)
export const LikeIcon = icon(actions.like)
export const RepairIcon = icon(actions.repair)
export const UploadIcon = icon(actions.upload)

export const CloudDownloadOutlinedIcon = icon(actions.cloudDownload)
export const OpenTabIcon = icon(arrows.external)
export const TerminalIcon = icon(things.terminal)
