/*
 * Draws arrows, triangles and chevrons that can be turned through a class. The components join the
 * caller's class and the direction with `clsx` and hand one drawing and one constant look to
 * `CoreIcon`, which renders the wrapper and the picture. No angle is computed here: the direction
 * only ends up as a class name on the wrapper, and `clsx` leaves it out when it is undefined.
 */
import clsx from 'clsx'

import { arrows } from '../drawings/arrows.ts'
import { CoreIcon, type IconLook, type IconProps } from './icon.tsx'
import type { Direction } from './types.ts'

interface DirectionIconProps {
  className?: string
  direction?: Direction
}

interface ChevronProps {
  className?: string
  iconDirection?: Direction
  size?: number
  useDefaultColor?: boolean
}

/**
 * White is a `defaultPaint` here, so `isUseDefaultColor={false}` removes it. The looks below that
 * set `paint` keep their colour in that case.
 */
const arrowLook: IconLook = { className: 'arrowIcon', defaultPaint: 'white' }
const triangleLook: IconLook = { className: 'solidArrowIcon', size: 16, isFixedSize: true, paint: 'white' }
const sortLook: IconLook = { className: 'sortIcon', size: 12, isFixedSize: true, paint: '#B8BFCD' }
const chevronLook: IconLook = {
  className: 'chevronIcon',
  defaultClass: 'text-[#DBDBDB]',
  isSizedByStyle: true,
}
const chevronsLook: IconLook = { className: 'doubleChevronIcon', isFixedSize: true, paint: 'white' }

// `icons.css` rotates these icons, depending on their own class and the class of the direction.

export function DirectionArrowIcon({ className, direction, ...props }: DirectionIconProps & IconProps) {
  // `className` and `direction` are taken out of `props` first. Otherwise the spread at the end
  // would replace the joined class and the direction would be lost.
  return (
    <CoreIcon drawing={arrows.right} look={arrowLook} className={clsx(className, direction)} {...props} />
  )
}

export function SolidArrowIcon({ className, direction }: DirectionIconProps) {
  return (
    <CoreIcon drawing={arrows.triangleRight} look={triangleLook} className={clsx(className, direction)} />
  )
}

export function SortIcon({ className, direction }: DirectionIconProps) {
  // This drawing points down before any rotation, while the two icons above start from the right.
  // The rotation belongs to the drawing, so the two must change together.
  return <CoreIcon drawing={arrows.down} look={sortLook} className={clsx(className, direction)} />
}

/**
 * An omitted `useDefaultColor` reaches `CoreIcon` as undefined and counts as true there, so the
 * grey text class is added. Only an explicit false drops it. An omitted `size` ends as 24.
 */
export function ChevronIcon({ className, iconDirection, size, useDefaultColor }: ChevronProps) {
  const classes = clsx(className, iconDirection)
  return (
    <CoreIcon
      drawing={arrows.chevronDown}
      look={chevronLook}
      className={classes}
      size={size}
      isUseDefaultColor={useDefaultColor}
    />
  )
}

export function ChevronIconThin(props: ChevronProps) {
  return <ChevronIcon {...props} />
}

export function DoubleChevronIcon({
  className,
  iconDirection,
}: Pick<ChevronProps, 'className' | 'iconDirection'>) {
  const classes = clsx(className, iconDirection)
  return <CoreIcon drawing={arrows.chevronsLeft} look={chevronsLook} className={classes} />
}
