import clsx from 'clsx'
import type { CSSProperties, ReactNode } from 'react'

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

/** A bubble that the style sheet alone shows and places. */
export function Tooltip(props: TooltipProps) {
  const { children, text, position = 'top', width, className, mainClassName } = props
  const isPresent = text !== undefined && text !== null
  return (
    <div className={clsx(styles.tooltip, mainClassName)}>
      {children}
      {isPresent && (
        <span
          role="tooltip"
          className={clsx(styles.tooltipText, styles[position], className)}
          style={width === undefined ? undefined : centred(width)}
        >
          {text}
        </span>
      )}
    </div>
  )
}

const centred = (width: number): CSSProperties => ({
  width,
  maxWidth: 'none',
  marginLeft: -width / 2,
  translate: 'none',
})
