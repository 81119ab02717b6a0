import { Enum, type NameOf } from '../../../shared/core/enum.ts'

/** The direction of an icon. The names are also the CSS classes that rotate it. */
export const Direction = Enum('up', 'right', 'down', 'left')
export type Direction = NameOf<typeof Direction>

export const IconTypes = Enum('stroke', 'filled', 'colored')
export type IconTypes = NameOf<typeof IconTypes>
