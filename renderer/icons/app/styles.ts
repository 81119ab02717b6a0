import { Enum, type NameOf } from '../../../shared/core/enum.ts'
import names from '../icon.module.css'

/** CSS classes for the icons of both kits. */
export const IconStyles = {
  icon: names.icon,
  grey: names.grey,
  green: names.green,
  red: names.red,
  yellow: names.yellow,
  highlight: names.highlight,
  /** Turns an arrow in this direction. */
  iconDirection: { right: names.right, left: names.left, up: names.up, down: names.down },
}

export const IconDirection = Enum('up', 'right', 'down')
export type IconDirection = NameOf<typeof IconDirection>
