import clsx from 'clsx'
import type { ReactNode } from 'react'

import { isOverflowing, PopupTooltip } from '../../foundation/overlay/overlay.ts'
import type { PopupTooltipOptions } from '../../foundation/overlay/overlay.ts'
import styles from './popup-tooltip.module.css'

export const PopupTooltipStyles = { maxWidthFitContent: styles.maxWidthFitContent }

interface PopupTooltipV2Props extends PopupTooltipOptions {
  /** The anchor, whose box is drawn in any case. */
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
}

export function PopupTooltipV2(props: PopupTooltipV2Props) {
  const { children, content, id, ellipses, isVisible = true, className, parentClassName, ...options } = props
  return (
    <>
      <div data-tip="" data-for={id} className={parentClassName}>
        {children}
      </div>
      {isVisible && (
        <PopupTooltip
          id={id}
          className={clsx(styles.popupTooltip, className)}
          isShownFor={ellipses ? (anchor) => isOverflowing(anchor.firstElementChild) : undefined}
          {...options}
        >
          {content}
        </PopupTooltip>
      )}
    </>
  )
}

interface OverflowTooltipProps extends PopupTooltipOptions {
  /** The caller's own element carries it in "data-for". */
  id: string
  /** Only while that element's content is cut off. */
  ellipses?: boolean
  className?: string
  children?: ReactNode
}

/** A bubble without an anchor of its own. */
export function OverflowTooltip({ id, ellipses, className, children, ...options }: OverflowTooltipProps) {
  return (
    <PopupTooltip
      id={id}
      className={clsx(styles.popupTooltip, className)}
      isShownFor={ellipses ? isOverflowing : undefined}
      {...options}
    >
      {children}
    </PopupTooltip>
  )
}
