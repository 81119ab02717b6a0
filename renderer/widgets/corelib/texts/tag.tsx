/*
 * Renders a label with an optional value beside it, which becomes a button when there is a click
 * handler.
 */
import './tag.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'

import { CLICK_DATA_ATTRIBUTE } from '../../../foundation/vocabulary/click-data.ts'

interface TagProps {
  label: ReactNode
  /**
   * Null and undefined leave the value out, but 0 is still shown.
   */
  value?: ReactNode
  /** Makes the value a button. */
  onClick?(): void
  className?: string
  clickData?: string
}

/**
 * The attribute's name is a constant, so it is set through a spread object with a computed key.
 */
export const Tag = ({ label, value, onClick, className, clickData }: TagProps) => (
  <span className={clsx('pairTag', className)} {...{ [CLICK_DATA_ATTRIBUTE]: clickData }}>
    <span className="pairTagLabel">{label}</span>
    {value !== undefined &&
      value !== null &&
      (onClick ? (
        <button type="button" className="pairTagValue" onClick={() => onClick()}>
          {value}
        </button>
      ) : (
        <span className="pairTagValue">{value}</span>
      ))}
  </span>
)
