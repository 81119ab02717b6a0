/*
 * Draws an avatar from an image or from the letters of a name. It becomes a button when it has an
 * `onClick`, and otherwise stays a plain span, which may stand inside other controls.
 */
import clsx from 'clsx'
import { useState } from 'react'
import type { ReactNode } from 'react'

import styles from './initial-avatar.module.css'

const colours = [
  styles.red,
  styles.blue,
  styles.green,
  styles.yellow,
  styles.indigo,
  styles.purple,
  styles.pink,
  styles.gray,
]

/**
 * The random number stays below 1, so with eight colours the index runs from 0 to 7.
 */
const drawColour = () => colours[Math.floor(Math.random() * colours.length)]

interface InitialAvatarProps {
  className?: string
  name?: string
  /** Shows only the first letter, in upper case. */
  concatName?: boolean
  size?: 'sm' | 'md' | 'lg'
  /** Round for people, square for studios. */
  isCircle?: boolean
  isRandomColor?: boolean
  /** An image instead of letters. */
  avatar?: ReactNode
  onClick?(): void
}

export function InitialAvatar(props: InitialAvatarProps) {
  const { className, name = '', concatName = true, size = 'md', isCircle = true } = props
  const { isRandomColor = false, avatar, onClick } = props
  // The function itself is passed, so React draws a colour once, on mount, and renders after that
  // keep it. The colour does not depend on the name.
  const [colour] = useState(drawColour)
  const look = clsx(
    styles.avatar,
    styles[size],
    isCircle && styles.circle,
    isRandomColor && colour,
    className,
  )
  const content = avatar ?? (concatName ? name.slice(0, 1).toUpperCase() : name)
  if (!onClick) return <span className={look}>{content}</span>
  return (
    <button type="button" className={look} onClick={() => onClick()}>
      {content}
    </button>
  )
}
