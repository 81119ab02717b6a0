/*
 * Shows people and facts about them as small inline elements: an avatar with a name, a count of
 * selected entries and a role badge. They keep no state and take everything through props.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'

import { getDisplayNameInitial } from '../../../foundation/page-utilities/page-utilities.tsx'
import { TypographyStyles } from '../texts/typography.ts'
import styles from './channel-group.module.css'

/**
 * Prints the text as it is given. User shortens the full name before passing it here, so other
 * callers must do the same.
 */
export const Avatar = ({ initialName }: { initialName: string }) => (
  <span className={styles.avatar}>{initialName}</span>
)

/** Expects the full name, and derives the initials from it. */
export const User = ({ initialName }: { initialName: string }) => (
  <span className={styles.user} title={initialName}>
    <Avatar initialName={getDisplayNameInitial(initialName)} />
    <span className={styles.userName}>{initialName}</span>
  </span>
)

/**
 * Zero and an undefined total both show as a dash, because the fallback uses || and not ??. A
 * total of 3 shows as 3.
 */
export const TotalSelected = ({ label = 'Selected', total }: { label?: ReactNode; total?: number }) => (
  <span className={clsx(styles.totalSelected, TypographyStyles.regularP3)}>
    {label} <span className={TypographyStyles.boldP3}>{total || '-'}</span>
  </span>
)

interface RoleBadgeProps {
  /** Highlights an administrator or a developer. */
  isPowerUser?: boolean
  children?: ReactNode
}

export const RoleBadge = ({ isPowerUser, children }: RoleBadgeProps) => (
  <span className={clsx(styles.roleBadge, TypographyStyles.regularP3, isPowerUser && styles.powerUser)}>
    {children}
  </span>
)
