import clsx from 'clsx'

import { Picture, type Drawing, type Paint, type Size } from '../picture.tsx'

export interface IconProps {
  className?: string
  /** Width and height in pixels. */
  size?: number
  /** If false, the icon has the colour of the surrounding text. */
  isUseDefaultColor?: boolean
  color?: string
  strokeWidth?: number
  strokeOpacity?: number | string
}

export interface IconLook {
  /** The default size in pixels. 24 if not set. */
  size?: Size
  /** Ignores the `size` prop. */
  isFixedSize?: boolean
  isSizedByStyle?: boolean
  box?: Size
  className?: string
  /** The CSS class of the SVG inside the wrapper. */
  pictureClass?: string
  paint?: Paint
  opacity?: number
  /** `defaultPaint` and `defaultClass` only apply while `isUseDefaultColor` is true. */
  defaultPaint?: Paint
  defaultClass?: string
}

/** Renders a drawing as an icon of the core kit. */
export function CoreIcon({
  drawing,
  look = {},
  ...props
}: IconProps & { drawing: Drawing; look?: IconLook }) {
  const { isUseDefaultColor = true, color, strokeWidth, strokeOpacity = look.opacity } = props
  const usualSize = look.size ?? 24
  const classes = clsx(look.className, isUseDefaultColor && look.defaultClass, props.className)
  return (
    <i className={classes || undefined}>
      <Picture
        className={look.pictureClass}
        drawing={drawing}
        size={look.isFixedSize ? usualSize : (props.size ?? usualSize)}
        isSizedByStyle={look.isSizedByStyle}
        box={look.box}
        paint={color ?? (isUseDefaultColor ? look.defaultPaint : undefined) ?? look.paint}
        weight={strokeWidth}
        opacity={strokeOpacity}
      />
    </i>
  )
}

export function icon(drawing: Drawing, look?: IconLook) {
  return function Icon(props: IconProps) {
    return <CoreIcon drawing={drawing} look={look} {...props} />
  }
}
