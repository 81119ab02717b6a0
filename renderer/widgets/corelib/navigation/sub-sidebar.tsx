/*
 * Renders a sidebar and its entries, which are either buttons or unavailable rows with a warning
 * icon. A non-empty `status` makes an entry unavailable, whatever its other props say. Both forms
 * share the layout of title, subtitle and tag. An unavailable row carries its translated
 * explanation in a data attribute, from which the tooltip takes its text.
 */
import './sub-sidebar.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'

import { PopupTooltip } from '../../../foundation/overlay/overlay.ts'
import { CLICK_DATA_ATTRIBUTE } from '../../../foundation/vocabulary/click-data.ts'
import { WarningIcon } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import { Text } from '../texts/text.tsx'

export const SubSidebar = ({ children, className }: { children?: ReactNode; className?: string }) => (
  <div className={clsx('subSidebar', className)}>{children}</div>
)

const STATUS_TOOLTIP_ID = 'subSidebarTextTooltip'

interface SubSidebarItemProps {
  isSelected?: boolean
  onClick?(): void
  className?: string
  icon?: ReactNode
  title: string
  titleTooltip?: string
  subtitle?: ReactNode
  /** Why the entry cannot be selected, such as "released". */
  status?: string
  tag?: string
  clickData?: string
}

/**
 * An empty `status` counts as available. Passing `status` again after the spread gives the
 * compiler the narrowed type, as `UnavailableItem` requires a string.
 */
export const SubSidebarItem = (props: SubSidebarItemProps) =>
  props.status ? <UnavailableItem {...props} status={props.status} /> : <AvailableItem {...props} />

/**
 * The click handler is wrapped so that the caller's `onClick` gets no event and may be absent.
 * Without `clickData` the attribute's value is undefined, and React leaves the attribute out.
 */
function AvailableItem(props: SubSidebarItemProps) {
  const { isSelected = false, onClick, className, icon, title, subtitle, tag, clickData } = props
  return (
    <button
      type="button"
      aria-current={isSelected}
      className={clsx('subSidebarItem', isSelected && 'isSelected', className)}
      onClick={() => onClick?.()}
      {...{ [CLICK_DATA_ATTRIBUTE]: clickData }}
    >
      {icon && <span className="subSidebarIcon">{icon}</span>}
      <ItemTexts title={title} subtitle={subtitle} tag={tag} />
    </button>
  )
}

/**
 * A plain `div` without a click handler, so `onClick`, `isSelected`, `icon` and `clickData` have
 * no effect here. The warning icon can take the focus, so that the keyboard reaches the
 * explanation. `status` is also a class name: "released" gives the icon the classes
 * `subSidebarStatus released`.
 */
function UnavailableItem(props: SubSidebarItemProps & { status: string }) {
  const { className, title, titleTooltip, subtitle, tag, status } = props
  return (
    <div
      className={clsx('subSidebarItem', 'isUnavailable', className)}
      data-for={STATUS_TOOLTIP_ID}
      data-tip={t('buildSidebar.warning.status', { buildSidebarStatus: status })}
    >
      <ItemTexts title={title} titleTooltip={titleTooltip} subtitle={subtitle} tag={tag} />
      <span tabIndex={0} role="img" aria-label={status} className={clsx('subSidebarStatus', status)}>
        <WarningIcon size={16} isUseDefaultColor={false} />
      </span>
      <PopupTooltip id={STATUS_TOOLTIP_ID} getContent={(text) => text} className="subSidebarTooltip" />
    </div>
  )
}

type ItemTextsProps = Pick<SubSidebarItemProps, 'title' | 'titleTooltip' | 'subtitle' | 'tag'>

/**
 * Made of `span` elements because it also stands inside a `button`, where block elements such as
 * `div` are not valid HTML.
 */
const ItemTexts = ({ title, titleTooltip, subtitle, tag }: ItemTextsProps) => (
  <span className="subSidebarTexts">
    <Text className="subSidebarTitle" tooltipText={titleTooltip}>
      {title}
    </Text>
    {subtitle && <Text typographyStyle="p3">{subtitle}</Text>}
    {tag && <span className="subSidebarTag">{tag}</span>}
  </span>
)
