import { Enum, type NameOf } from '../../../shared/core/enum.ts'

/** Where an icon points; also the class name that turns it there. */
export const Direction = Enum('up', 'right', 'down', 'left')
export type Direction = NameOf<typeof Direction>

export const IconTypes = Enum('stroke', 'filled', 'colored')
export type IconTypes = NameOf<typeof IconTypes>
