/*
 * Holds the shapes that point somewhere, drawn on a grid of 24 by 24 units. Components that turn
 * an icon start from one of these and rely on the direction it has here, so turning a drawing also
 * turns those icons.
 */
import { circle } from '../paths.ts'
import type { Drawing } from '../picture.tsx'

/**
 * The chevrons are cut out of this disc, so they show what lies behind the icon.
 */
const disc = circle(12, 12, 9)
/**
 * A closed chevron, 2.5 units wide along the x axis. It serves as `line` and `fill` at once, and
 * the line around the filled area makes it bolder still.
 */
const band = 'M8.25 5.25h2.5L17.5 12l-6.75 6.75h-2.5L15 12z'

/** Chevrons are for navigation, arrows for moving something, triangles for opening and closing. */
export const arrows = {
  chevronUp: 'M6.75 14.25 12 9l5.25 5.25',
  chevronRight: 'M9.75 6.75 15 12l-5.25 5.25',
  chevronDown: 'M6.75 9.75 12 15l5.25-5.25',
  chevronLeft: 'M14.25 6.75 9 12l5.25 5.25',
  chevronsLeft: 'M11.25 6.75 6 12l5.25 5.25M18 6.75 12.75 12 18 17.25',
  chevronsRight: 'M12.75 6.75 18 12l-5.25 5.25M6 6.75 11.25 12 6 17.25',
  // For icons that are only a few pixels large
  largeChevronRight: 'M8.4 4.2 16.2 12l-7.8 7.8',
  wideChevronDown: 'M3 8l9 8 9-8',
  boldChevronRight: { line: band, fill: band },
  discLeft: { fill: disc, cut: 'M13.5 7.5 9 12l4.5 4.5' },
  discRight: { fill: disc, cut: 'M10.5 7.5 15 12l-4.5 4.5' },

  right: 'M4.5 12h15M13.5 6l6 6-6 6',
  down: 'M12 4.5v15M6 13.5l6 6 6-6',
  left: 'M19.5 12h-15M10.5 6l-6 6 6 6',
  external: 'M9.75 5.25h-6v15h15v-6M14.25 3.75h6v6M20.25 3.75l-9.75 9.75',

  triangleRight: {
    fill: 'M8.8 7.5a1.2 1.2 0 0 1 2-.89l5 4.5a1.2 1.2 0 0 1 0 1.78l-5 4.5a1.2 1.2 0 0 1-2-.89z',
  },
  triangleDown: {
    fill: 'M7.5 8.8h9a1.2 1.2 0 0 1 .89 2l-4.5 5a1.2 1.2 0 0 1-1.78 0l-4.5-5a1.2 1.2 0 0 1 .89-2z',
  },
} satisfies Record<string, Drawing>
