import { Enum, type NameOf } from '../../../../shared/core/enum.ts'

export const TooltipPosition = Enum('top', 'right', 'bottom', 'left')
export type TooltipPosition = NameOf<typeof TooltipPosition>

/** Moves a bubble by so many pixels towards each side named. */
export type TooltipOffset = Partial<Record<TooltipPosition, number>>
