import clsx from 'clsx'
import type { ReactNode } from 'react'

interface HelpMenuEntryProps {
  icon: ReactNode
  isDisabled?: boolean
  onClick(): void
  children: ReactNode
}

export const HelpMenuEntry = ({ icon, isDisabled = false, onClick, children }: HelpMenuEntryProps) => (
  <button
    type="button"
    className={clsx('menuRow', isDisabled && 'isDisabled')}
    disabled={isDisabled}
    onClick={onClick}
  >
    <span className="menuRowText">{children}</span>
    {icon}
  </button>
)
