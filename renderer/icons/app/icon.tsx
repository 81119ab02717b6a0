import clsx from 'clsx'
import type { ComponentProps } from 'react'

import { Picture, type Drawing, type Paint, type Size } from '../picture.tsx'
import { IconStyles } from './styles.ts'

/** All other props, such as `title`, `onClick` and `style`, are set on the wrapper. */
export interface AppIconProps extends Omit<ComponentProps<'i'>, 'children'> {
  /** Width and height in pixels. */
  size?: number
}

export interface AppIconLook {
  /** The default size in pixels. 24 if not set. */
  size?: Size
  box?: Size
  paint?: Paint
  className?: string
}

/** Renders a drawing as an icon of the app kit. */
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
