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
  /** The anchor. Without it, the tooltip belongs to every element with this id in `data-for`. */
  children?: ReactNode
  content?: ReactNode
  id: string
  /** Opens only while the content of the anchor is cut off. */
  ellipses?: boolean
  isVisible?: boolean
  /** For the bubble. */
  className?: string
  /** For the element around the anchor. */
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

/** The anchor's own element grows with its content, so the content is measured. */
const isContentCut = (anchor: Element): boolean => isOverflowing(anchor.firstElementChild)

interface InfoTooltipIconProps {
  tooltipId: string
  content: ReactNode
  place?: TooltipPosition
  /** A class that sets the colour of the icon. */
  color?: string
  size?: number
  /** Shows a question mark, for the explanation of a setting. */
  isHelp?: boolean
}

/** An information icon with a tooltip about the thing beside it. */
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
