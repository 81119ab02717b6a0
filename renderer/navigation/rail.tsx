import clsx from 'clsx'
import type { ReactNode, Ref } from 'react'

import { KelvoLogoWithTag } from '../widgets/screen/screen.ts'
import { LogOutMenu } from './log-out-menu.tsx'
import styles from './rail.module.css'

interface RailProps {
  children?: ReactNode
  /** Stands above the member. */
  foot?: ReactNode
  className?: string | undefined
  ref?: Ref<HTMLElement>
}

/** The product above, the member below, and between them where they can go. */
export const Rail = ({ children, foot, className, ref }: RailProps) => (
  <nav ref={ref} className={clsx(styles.rail, className)}>
    <KelvoLogoWithTag isSquare className={styles.logo} />
    <RailRule />
    {children}
    <div className={styles.foot}>
      {foot}
      <LogOutMenu />
    </div>
  </nav>
)

export const RailRule = () => <hr className={styles.rule} />

interface RailButtonProps {
  name: string
  children: ReactNode
  isActive?: boolean
  isDisabled?: boolean | undefined
  /** Whether the menu behind it is open; left out where there is none. */
  isOpen?: boolean
  /** Something new waits behind it. */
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
