import clsx from 'clsx'

import { Picture, type Drawing, type Paint, type Size } from '../picture.tsx'

export interface IconProps {
  className?: string
  /** Width and height in pixels. */
  size?: number
  /** Off: the drawing takes the colour of the text around it. */
  isUseDefaultColor?: boolean
  color?: string
  strokeWidth?: number
  strokeOpacity?: number | string
}

export interface IconLook {
  /** Size in pixels when none is given, 24 unless said otherwise. */
  size?: Size
  /** Keeps that size, whatever is given. */
  isFixedSize?: boolean
  isSizedByStyle?: boolean
  box?: Size
  className?: string
  /** For the picture inside the wrapper. */
  pictureClass?: string
  paint?: Paint
  opacity?: number
  /** These two hold while the default colour is on. */
  defaultPaint?: Paint
  defaultClass?: string
}

/** One icon of the core set: a drawing in its wrapper. */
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
