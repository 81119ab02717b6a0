/** Tooltips. Both widget kits build theirs on these. */
export { hasTooltip, hideTooltips, rescanTooltips } from './layer.ts'
export { isOverflowing } from './overflow.ts'
export { TooltipPosition } from './placement.ts'
export type { TooltipOffset } from './placement.ts'
export { PopupTooltip } from './popup-tooltip.tsx'
export type { PopupTooltipOptions } from './popup-tooltip.tsx'
