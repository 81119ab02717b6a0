import clsx from 'clsx'

import { CorelibTooltip, InitialAvatar } from '../widgets/screen/screen.ts'
import { RailButton } from './rail.tsx'
import styles from './rail.module.css'

interface StudioButtonProps {
  namespace: string
  isActive: boolean
  /** For a studio without a game to open. */
  isDisabled?: boolean
  onClick(): void
}

export const StudioButton = ({ namespace, isActive, isDisabled, onClick }: StudioButtonProps) => (
  <RailButton
    name={namespace}
    isActive={isActive}
    isDisabled={isDisabled}
    onClick={isActive ? undefined : onClick}
  >
    <StudioAvatar namespace={namespace} />
  </RailButton>
)

interface StudioAvatarProps {
  namespace: string
  /** Adds a mark in the corner, which shows that this button opens a menu. */
  hasMenu?: boolean
  isOpen?: boolean
}

export const StudioAvatar = ({ namespace, hasMenu, isOpen = false }: StudioAvatarProps) => (
  <CorelibTooltip
    id={`namespaceMenuTooltip-${namespace}`}
    content={namespace}
    place="right"
    offset={{ right: 8 }}
    isVisible={!isOpen}
  >
    <InitialAvatar
      name={namespace.slice(0, 2)}
      concatName={false}
      isCircle={false}
      className={clsx(styles.avatar, hasMenu && styles.hasMenu)}
    />
  </CorelibTooltip>
)
