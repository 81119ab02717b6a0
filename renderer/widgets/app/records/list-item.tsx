/*
 * Draws a row with an optional avatar, a title over a subtitle, and a component at the end. With
 * an `onClick` the whole row acts as a button for the pointer and the keyboard.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'

import { TwoLines } from '../../screen/two-lines.tsx'
import { clickByKey } from '../click-by-key.ts'
import { InitialAvatar } from './initial-avatar.tsx'
import styles from './list-item.module.css'

interface ListItemProps {
  /** Shown unabridged in a square, if there is no avatar. */
  avatarName?: string
  avatar?: ReactNode
  title: ReactNode
  subtitle?: ReactNode
  rightComponent?: ReactNode
  className?: string
  onClick?(): void
}

/** For use in an `ItemList`, or alone. */
export function ListItem(props: ListItemProps) {
  const { avatarName, avatar, title, subtitle, rightComponent, className, onClick } = props
  // A div takes neither focus nor keys by itself, so a clickable row gets the role, the tab stop
  // and the key handler together. Without `onClick` this is undefined, and spreading it adds
  // nothing.
  const asButton = onClick && {
    role: 'button',
    tabIndex: 0,
    onClick: () => onClick(),
    onKeyDown: clickByKey,
  }
  return (
    <div className={clsx(styles.item, onClick && styles.clickable, className)} {...asButton}>
      {avatar ?? (avatarName && <InitialAvatar name={avatarName} concatName={false} isCircle={false} />)}
      <TwoLines second={subtitle === 0 ? '0' : subtitle}>{title}</TwoLines>
      {rightComponent}
    </div>
  )
}
