import clsx from 'clsx'
import { useRef } from 'react'
import type { ReactNode } from 'react'

import { Enum, type NameOf } from '../../../../shared/core/enum.ts'
import { isOverflowing, PopupTooltip, TooltipPosition } from '../../../foundation/overlay/overlay.ts'
import type { PopupTooltipOptions } from '../../../foundation/overlay/overlay.ts'
import { HelpIcon, InfoCircleIcon } from '../../../icons/core/core-icons.ts'
import styles from './tooltip.module.css'

export { TooltipPosition }

export const TooltipVariant = Enum('dark', 'light')
export type TooltipVariant = NameOf<typeof TooltipVariant>

export const TOOLTIP_DELAY_MS = 400

interface CorelibTooltipProps extends PopupTooltipOptions {
  /** The anchor. Without it, every element whose "data-for" names the id is one. */
  children?: ReactNode
  content?: ReactNode
  id: string
  /** Only over a content that is cut off. */
  ellipses?: boolean
  isVisible?: boolean
  /** For the bubble. */
  className?: string
  /** For the box around the anchor. */
  parentClassName?: string
  onSetContainerRef?(anchor: HTMLElement): void
}

export function CorelibTooltip(props: CorelibTooltipProps) {
  const { children, content, id, ellipses, isVisible = true, className, ...others } = props
  const { parentClassName, onSetContainerRef, ...options } = others
  const told = useRef<HTMLElement>(null)

  function tellAnchor(anchor: HTMLElement | null) {
    if (!anchor || anchor === told.current) return
    told.current = anchor
    onSetContainerRef?.(anchor)
  }

  return (
    <>
      {children !== undefined && (
        <div ref={tellAnchor} data-tip="" data-for={id} className={parentClassName}>
          {children}
        </div>
      )}
      {isVisible && (
        <PopupTooltip
          id={id}
          delayShow={TOOLTIP_DELAY_MS}
          className={clsx(styles.popupTooltip, className)}
          isShownFor={ellipses ? isContentCut : undefined}
          {...options}
        >
          {content}
        </PopupTooltip>
      )}
    </>
  )
}

/** The anchor box grows with its content, so the content itself tells. */
const isContentCut = (anchor: Element): boolean => isOverflowing(anchor.firstElementChild)

interface InfoTooltipIconProps {
  tooltipId: string
  content: ReactNode
  place?: TooltipPosition
  /** A class that gives the icon its colour. */
  color?: string
  size?: number
  /** A question mark, for what explains a setting. */
  isHelp?: boolean
}

/** An information mark that explains what it stands beside. */
export function InfoTooltipIcon(props: InfoTooltipIconProps) {
  const { tooltipId, content, place = TooltipPosition.right, color = 'text-white', size = 18 } = props
  const Icon = props.isHelp ? HelpIcon : InfoCircleIcon
  return (
    <CorelibTooltip id={tooltipId} content={content} place={place} parentClassName={styles.infoAnchor}>
      <span tabIndex={0} role="img" aria-label="Information" className={clsx(styles.infoIcon, color)}>
        <Icon size={size} isUseDefaultColor={false} />
      </span>
    </CorelibTooltip>
  )
}
