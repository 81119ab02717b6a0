/*
 * Holds the symbols for notices and states, from information and warnings to the plain status dot.
 * Signs with a small point combine a `line` with a filled dot, while the solid versions cut the
 * sign out of a filled shape. The key `dot` in the object doesn't hide the imported `dot()`
 * function, because object keys aren't variables.
 */
import { box, circle, dot } from '../paths.ts'
import type { Drawing } from '../picture.tsx'

/**
 * Base of the solid sign, from which the letter is cut.
 */
const disc = circle(12, 12, 9)
/**
 * Shared by the round outline signs, so a new radius changes them together and the marks inside
 * must still fit.
 */
const ring = circle(12, 12, 8.25)

/** Icons for states and messages. */
export const status = {
  info: { line: ring + 'M12 11.25V16', fill: dot(12, 8.1) },
  infoDisc: { fill: disc, cut: 'M12 11.25v5M12 7.9h.01' },
  question: { line: ring + 'M9.6 9.7a2.4 2.4 0 1 1 3.5 2.1c-.8.4-1.1.9-1.1 1.7', fill: dot(12, 16.3) },
  exclamation: { line: 'M12 4.5v9.75', fill: dot(12, 18.75) },
  warning: { line: 'M12 4.5l8.6 14.25H3.4zM12 10.1v3.6', fill: circle(12, 16.2, 1) },
  warningSolid: {
    fill: 'M10.96 3.94a1.2 1.2 0 0 1 2.08 0l8.64 14.37a1.2 1.2 0 0 1-1.04 1.79H3.36a1.2 1.2 0 0 1-1.04-1.79z',
    cut: 'M12 9.25v4.5M12 16.75h.01',
  },
  error: { line: ring + 'M12 7.5v5.25', fill: dot(12, 16) },
  failed: ring + 'M9 9l6 6M15 9l-6 6',
  passed: ring + 'M8.1 12.3l2.7 2.7 5.1-5.25',
  dot: { fill: circle(12, 12, 8) },
  bolt: 'M13.5 3.75 5.25 13.5h6l-.75 6.75 8.25-9.75h-6z',
  bell: 'M5.25 17.25 6.75 15v-4.5a5.25 5.25 0 0 1 10.5 0V15l1.5 2.25zM10.5 20.25h3',
  gift: 'M3.75 8.25h16.5v4.5H3.75zM5.25 12.75v7.5h13.5v-7.5M12 8.25v12M12 8.25C11.1 5.1 9.6 3.75 8.1 3.75a2.1 2.1 0 0 0-2.1 2.1c0 1.5 1.5 2.4 6 2.4zm0 0c.9-3.15 2.4-4.5 3.9-4.5a2.1 2.1 0 0 1 2.1 2.1c0 1.5-1.5 2.4-6 2.4z',
  bulb: 'M9.75 17.25h4.5M10.5 20.25h3M9.75 17.25c0-2.25-3.6-3.4-3.6-7.35a5.85 5.85 0 0 1 11.7 0c0 3.95-3.6 5.1-3.6 7.35',
  shield: 'M12 3.75l7.5 2.6v5.05c0 4.4-3 7.3-7.5 8.85-4.5-1.55-7.5-4.45-7.5-8.85V6.35z',
  lock: box(5.25, 9.75, 13.5, 10.5) + 'M8.25 9.75V7.5a3.75 3.75 0 0 1 7.5 0v2.25',
  key: circle(8.25, 15.75, 4.5) + 'M11.4 12.6l8.85-8.85M16.5 7.5l3 3',
} satisfies Record<string, Drawing>
