import { TrashCanIcon } from '../../icons/core/core-icons.ts'
import { Button, ButtonSize, ButtonVariant } from '../corelib/button.tsx'
import styles from './remove-button.module.css'

interface RemoveButtonProps {
  /** The person or thing to remove, for the button's title. */
  name: string
  onClick(): void
}

/** Removes a row from its list. Place it at the end of the row. */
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
