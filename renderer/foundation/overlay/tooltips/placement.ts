import { Enum, type NameOf } from '../../../../shared/core/enum.ts'

export const TooltipPosition = Enum('top', 'right', 'bottom', 'left')
export type TooltipPosition = NameOf<typeof TooltipPosition>

/** Moves a bubble towards the named sides, in pixels. */
export type TooltipOffset = Partial<Record<TooltipPosition, number>>
