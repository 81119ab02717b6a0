import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'

import { EditOutlineIcon } from '../../../icons/app/app-icons.ts'
import { TrashCanIcon } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import { ButtonStyles } from '../button-styles.ts'
import { TypographyStyles } from '../texts/typography.ts'
import styles from './channel-group.module.css'

interface ActionProps {
  onClick?(): void
  disabled?: boolean
  children?: ReactNode
}

export const ActionWrapper = ({ children }: { children?: ReactNode }) => (
  <div className={styles.actions}>{children}</div>
)

export const SubmitButton = ({ onClick, disabled, children }: ActionProps) => (
  <button
    type="button"
    className={clsx(ButtonStyles.button, ButtonStyles.primary, disabled && ButtonStyles.disabled)}
    disabled={disabled}
    onClick={() => onClick?.()}
  >
    {children}
  </button>
)

export const CancelButton = ({ onClick }: ActionProps) => (
  <button
    type="button"
    className={clsx(ButtonStyles.button, ButtonStyles.secondary)}
    onClick={() => onClick?.()}
  >
    {t('ChannelGroup.BottomContent.cancel')}
  </button>
)

export const AddNewGroupButton = ({ onClick, disabled }: ActionProps) => (
  <button type="button" className={styles.addGroup} disabled={disabled} onClick={() => onClick?.()}>
    + Add New Group Channel
  </button>
)

export const TextButton = ({ onClick, children }: ActionProps) => (
  <button
    type="button"
    className={clsx(styles.textButton, TypographyStyles.boldP3)}
    onClick={() => onClick?.()}
  >
    {children}
  </button>
)

export const AddNewGroupTextButton = ({ onClick }: ActionProps) => (
  <button
    type="button"
    className={clsx(styles.textButton, TypographyStyles.regularP3)}
    onClick={() => onClick?.()}
  >
    {t('BuildCahnnel.ChannelGroup.addGroupChannel')}
  </button>
)

export const AddNewGroupSection = () => (
  <section className={styles.section}>
    <AddNewGroupTextButton />
  </section>
)

export const EditButton = ({ onClick }: ActionProps) => (
  <button type="button" title="Edit" className={styles.iconButton} onClick={() => onClick?.()}>
    <EditOutlineIcon size={16} />
  </button>
)

export function DeleteButton({ onClick }: ActionProps) {
  function handleClick(event: MouseEvent) {
    event.preventDefault()
    onClick?.()
  }
  return (
    <button
      type="button"
      title={t('AppComponent.common.delete')}
      className={clsx(styles.iconButton, styles.deleteButton)}
      onClick={handleClick}
    >
      <TrashCanIcon size={16} />
    </button>
  )
}
