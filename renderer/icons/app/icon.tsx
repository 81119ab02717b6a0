import clsx from 'clsx'
import type { ComponentProps } from 'react'

import { Picture, type Drawing, type Paint, type Size } from '../picture.tsx'
import { IconStyles } from './styles.ts'

/** What an icon does not use itself goes to its wrapper: titles, handlers, styles. */
export interface AppIconProps extends Omit<ComponentProps<'i'>, 'children'> {
  /** Width and height in pixels. */
  size?: number
}

export interface AppIconLook {
  /** Size in pixels when none is given, 24 unless said otherwise. */
  size?: Size
  box?: Size
  paint?: Paint
  className?: string
}

/** One icon of the app set: a drawing in its wrapper. */
export function AppIcon(props: AppIconProps & { drawing: Drawing; look?: AppIconLook }) {
  const { drawing, look = {}, className, size = look.size ?? 24, ...others } = props
  return (
    <i {...others} className={clsx(IconStyles.icon, look.className, className)}>
      <Picture drawing={drawing} size={size} box={look.box} paint={look.paint} />
    </i>
  )
}

export function appIcon(drawing: Drawing, look?: AppIconLook) {
  return function Icon(props: AppIconProps) {
    return <AppIcon drawing={drawing} look={look} {...props} />
  }
}
