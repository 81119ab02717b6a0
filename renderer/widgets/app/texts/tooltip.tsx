import clsx from 'clsx'
import { useId } from 'react'
import type { ReactNode } from 'react'

import { PopupTooltip } from '../../../foundation/overlay/overlay.ts'
import { TOOLTIP_DELAY_MS } from '../../corelib/texts/tooltip.tsx'
import styles from './tooltip.module.css'

export const TooltipStyles = {
  customerSatisfaction: styles.customerSatisfaction,
  whiteTooltip: styles.whiteTooltip,
  breakWord: styles.breakWord,
  discoverCardTooltip: styles.discoverCardTooltip,
}

interface TooltipProps {
  children?: ReactNode
  text?: ReactNode
  position?: 'top' | 'bottom' | 'topright'
  width?: number
  /** For the bubble. */
  className?: string
  mainClassName?: string
}

/** Wraps an element and gives it a tooltip. */
export function Tooltip(props: TooltipProps) {
  const { children, text, position = 'top', width, className, mainClassName } = props
  const id = useId()
  return (
    <div className={mainClassName} data-for={id}>
      {children}
      <PopupTooltip
        id={id}
        place={position === 'bottom' ? 'bottom' : 'top'}
        delayShow={TOOLTIP_DELAY_MS}
        className={clsx(position === 'topright' && styles.topright, className)}
        style={width === undefined ? undefined : { width, maxWidth: 'none' }}
      >
        {text}
      </PopupTooltip>
    </div>
  )
}
