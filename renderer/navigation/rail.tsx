import clsx from 'clsx'
import type { ReactNode } from 'react'

import { useTourSpot } from '../foundation/tour/tour-spot.ts'
import { ONBOARDING_TOUR_STEPS } from '../foundation/tour/tour.ts'
import { KelvoLogoWithTag } from '../widgets/screen/screen.ts'
import { LogOutMenu } from './log-out-menu.tsx'
import styles from './rail.module.css'

interface RailProps {
  children?: ReactNode
  /** Shown above the member's menu. */
  foot?: ReactNode
}

/** The rail with the product's logo at the top, the member's menu at the bottom and the navigation in between. */
export function Rail({ children, foot }: RailProps) {
  const spot = useTourSpot(ONBOARDING_TOUR_STEPS.STUDIO_SIDEBAR)
  return (
    <nav ref={spot.ref} aria-label="Studios" className={clsx(styles.rail, spot.className)}>
      <KelvoLogoWithTag isSquare className={styles.logo} />
      <RailRule />
      {children}
      <div className={styles.foot}>
        {foot}
        <LogOutMenu />
      </div>
    </nav>
  )
}

export const RailRule = () => <hr className={styles.rule} />

interface RailButtonProps {
  name: string
  children: ReactNode
  isActive?: boolean
  isDisabled?: boolean | undefined
  /** Whether the button's menu is open. Undefined without a menu. */
  isOpen?: boolean
  /** Shows a red dot, for something new. */
  isRedPip?: boolean | undefined
  onClick?: (() => void) | undefined
}

export const RailButton = ({ name, children, isActive, isDisabled, isOpen, ...props }: RailButtonProps) => (
  <button
    type="button"
    aria-label={name}
    aria-current={isActive}
    aria-disabled={isDisabled}
    aria-haspopup={isOpen === undefined ? undefined : 'menu'}
    aria-expanded={isOpen}
    className={clsx(styles.button, isActive && styles.active, isDisabled && styles.disabled)}
    onClick={isDisabled ? undefined : props.onClick}
  >
    {children}
    {props.isRedPip && <span className={styles.pip} />}
  </button>
)
