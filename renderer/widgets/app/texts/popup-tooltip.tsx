import clsx from 'clsx'
import type { ComponentProps, ReactNode } from 'react'

import { isOverflowing, PopupTooltip } from '../../../foundation/overlay/overlay.ts'
import type { PopupTooltipOptions } from '../../../foundation/overlay/overlay.ts'
import { CorelibTooltip } from '../../corelib/texts/tooltip.tsx'
import styles from './popup-tooltip.module.css'

export const PopupTooltipStyles = { maxWidthFitContent: styles.maxWidthFitContent }

type PopupTooltipV2Props = Omit<ComponentProps<typeof CorelibTooltip>, 'onSetContainerRef'>

/** Opens without a delay, and renders its anchor element even without children. */
export const PopupTooltipV2 = ({ children = null, className, ...props }: PopupTooltipV2Props) => (
  <CorelibTooltip delayShow={0} className={clsx(styles.popupTooltip, className)} {...props}>
    {children}
  </CorelibTooltip>
)

interface OverflowTooltipProps extends PopupTooltipOptions {
  /** The caller's own element refers to this id in `data-for`. */
  id: string
  /** Opens only while that element's content is cut off. */
  ellipses?: boolean
  className?: string
  children?: ReactNode
}

/** A tooltip that does not render its own anchor. */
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
