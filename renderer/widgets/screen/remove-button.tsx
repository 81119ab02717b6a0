import { TrashCanIcon } from '../../icons/core/core-icons.ts'
import { Button, ButtonSize, ButtonVariant } from '../corelib/button.tsx'
import styles from './remove-button.module.css'

interface RemoveButtonProps {
  /** Who or what leaves the list. */
  name: string
  onClick(): void
}

/** At the end of a row. */
export const RemoveButton = ({ name, onClick }: RemoveButtonProps) => (
  <Button
    className={styles.remove}
    buttonVariant={ButtonVariant.icon}
    buttonSize={ButtonSize.small}
    iconBorder={false}
    title={`Remove ${name}`}
    icon={<TrashCanIcon size={16} />}
    onClick={onClick}
  />
)
