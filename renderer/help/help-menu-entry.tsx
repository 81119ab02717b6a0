import clsx from 'clsx'
import type { ReactNode } from 'react'

import { DirectionArrowIcon } from '../icons/core/core-icons.ts'
import { ThreeDotsLoading } from '../widgets/screen/screen.ts'

interface HelpMenuEntryProps {
  /** An arrow by default, for entries that open something in the hub. */
  icon?: ReactNode
  /** Disables the entry and shows that its target is loading. */
  isBusy?: boolean
  onClick(): void
  children: ReactNode
}

export const HelpMenuEntry = ({
  icon = <DirectionArrowIcon size={14} isUseDefaultColor={false} />,
  isBusy = false,
  onClick,
  children,
}: HelpMenuEntryProps) => (
  <button
    type="button"
    className={clsx('menuRow', isBusy && 'isDisabled')}
    disabled={isBusy}
    onClick={onClick}
  >
    <span className="menuRowText">{children}</span>
    {isBusy ? <ThreeDotsLoading /> : icon}
  </button>
)
