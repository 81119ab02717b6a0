/*
 * Holds the symbols for systems, devices, shops and engines on a grid of 24 by 24 units. Related
 * symbols share a base, such as the screen, the gamepad or the hexagon, and add a mark by
 * appending another path to the string or another layer to the list. Drawings with several colours
 * name a `paint` for their layers; the others leave the colour to the icon that uses them. A
 * change to a shared base reaches all symbols built on it.
 */
import { box, circle, dot } from '../paths.ts'
import type { Drawing, Shape } from '../picture.tsx'

/**
 * The order is upper left, upper right, lower left, lower right, as `fourPanes` reads it. `as
 * const` makes this a tuple, so an index beyond the four colours is a compile error.
 */
const panes = ['#90C300', '#F8672C', '#FFC400', '#00B4F2'] as const

/** Four coloured squares around a point. */
function fourPanes(x: number, y: number, width: number, height: number, gap: number): Shape[] {
  // `x` and `y` are the middle of the gap, not a corner, and `width` and `height` belong to one
  // pane. With (12, 9.75, 8.25, 6, 1.5) the left panes start at 12 - 0.75 - 8.25 = 3 and the right
  // ones at 12.75, so the window spans 3 to 21 across and 3 to 16.5 down, which leaves the line at
  // 20.25 clear.
  const right = x + gap / 2
  const left = x - gap / 2 - width
  const below = y + gap / 2
  const above = y - gap / 2 - height
  return [
    { fill: box(left, above, width, height), paint: panes[0] },
    { fill: box(right, above, width, height), paint: panes[1] },
    { fill: box(left, below, width, height), paint: panes[2] },
    { fill: box(right, below, width, height), paint: panes[3] },
  ]
}

/**
 * The stand begins at 15.75, where the box ends (3.75 + 12). The terminal marks of `linux` are
 * appended to it.
 */
const screen = box(3.75, 3.75, 16.5, 12) + 'M12 15.75v4.5M8.25 20.25h7.5'
/**
 * The outline is followed by the cross of the left side, centred at (8.1, 10.5). The dot that
 * `pad` adds at 15.9 is its mirror image, as 8.1 + 15.9 = 24.
 */
const padLines =
  'M8 6.75h8a5 5 0 0 1 4.9 4.1l.75 4.3a2.5 2.5 0 0 1-4.5 1.9L15.2 14.25H8.8l-1.95 2.8a2.5 2.5 0 0 1-4.5-1.9l.75-4.3A5 5 0 0 1 8 6.75zM6.6 10.5h3M8.1 9v3'
/**
 * The feet start at y = 15.75, so a case above them has to end there: 6.75 + 9 for `console`, 5.25
 * + 10.5 for `unknownConsole`.
 */
const feet = 'M6.75 15.75V18M17.25 15.75V18'
/**
 * Centred on (12, 12) and closed with `z`. The engine marks follow as separate paths, so each of
 * them has to start with an absolute `M`.
 */
const hexagon = 'M12 3.25l7.6 4.4v8.7L12 20.75l-7.6-4.4v-8.7z'
/**
 * The outline stays open at the lower right, where `windowsServer` places its panes from 13.5 to
 * 21. That symbol spreads this object into a new one to add a colour, so the shared case itself
 * stays without paint.
 */
const serverCase = {
  line: 'M10.5 20.25H3.75V3.75h12v7.5',
  fill: dot(7.5, 7.5) + dot(12, 7.5) + dot(7.5, 12) + dot(12, 12),
}

/**
 * Simple symbols, such as a screen, a gamepad, a phone or a server. Small marks on them distinguish the manufacturers.
 */
export const platformDrawings = {
  application: box(3.75, 5.25, 16.5, 13.5) + 'M3.75 9.75h16.5',
  editor: { line: box(3.75, 3.75, 16.5, 16.5) + 'M3.75 9.75h16.5', fill: dot(6.75, 6.75) + dot(11.25, 6.75) },
  screen,
  windows: [...fourPanes(12, 9.75, 8.25, 6, 1.5), { line: 'M8.25 20.25h7.5' }],
  windowsServer: [{ ...serverCase, paint: '#687792' }, ...fourPanes(17.25, 17.25, 3.25, 3.25, 1)],
  server: {
    line: box(3.75, 3.75, 16.5, 6) + box(3.75, 14.25, 16.5, 6),
    fill: box(6, 6, 1.5, 1.5) + box(13.5, 6, 4.5, 1.5) + box(6, 16.5, 1.5, 1.5) + box(13.5, 16.5, 4.5, 1.5),
  },
  linux: screen + 'M7.5 7.5l2.25 2.25L7.5 12M12 12h3.75',
  laptop: box(5.25, 5.25, 13.5, 9.75) + 'M2.75 18.75h18.5',
  phoneNotch: { line: box(6.75, 3.75, 10.5, 16.5, 1.5), fill: box(9.75, 3.75, 4.5, 2.25) },
  phoneCamera: { line: box(6.75, 3.75, 10.5, 16.5, 1.5) + 'M10.5 17.25h3', fill: dot(12, 6.75) },
  handheld: {
    line: box(8.25, 6.75, 7.5, 10.5),
    fill: box(2.25, 6, 4.5, 12, 1.5) + box(17.25, 6, 4.5, 12, 1.5),
  },

  pad: { line: padLines, fill: dot(15.9, 10.5) },
  padOnline: { line: `${padLines}M9 3.6a5.2 5.2 0 0 1 6 0`, fill: dot(15.9, 10.5) },
  console: { line: box(3.75, 6.75, 16.5, 9) + feet + 'M7.5 11.25h4.5', fill: dot(16.5, 11.25) },
  unknownConsole: {
    line: box(3.75, 5.25, 16.5, 10.5) + feet + 'M10.3 8.9a1.8 1.8 0 1 1 2.6 1.6c-.6.3-.9.6-.9 1.1',
    fill: circle(12, 13.5, 0.8),
  },
  tower: { line: box(6.75, 3.75, 10.5, 16.5) + 'M9.75 8.25h4.5', fill: dot(12, 16.5) },
  towers: {
    line: box(3.75, 3.75, 7.5, 16.5) + box(14.25, 9.75, 6, 10.5),
    fill: dot(7.5, 8.25) + dot(17.25, 14.25),
  },
  developmentConsole: {
    line: box(3.75, 14.25, 16.5, 6) + 'M8.25 3.75l-3 3 3 3M15.75 3.75l3 3-3 3',
    fill: dot(17.1, 17.25),
  },

  engine4: hexagon + 'M13.1 15.75v-7.5l-4.1 5.1h5.75',
  engine5: hexagon + 'M14.4 8.25H10v3.1h1.9a2.2 2.2 0 0 1 0 4.4H9.4',
  engineU: hexagon + 'M9 8.25v4.5a3 3 0 0 0 6 0v-4.5',
  store: 'M5.25 11.25v9h13.5v-9M5.25 3.75h13.5l1.5 6H3.75zM9.75 20.25v-5.25h4.5v5.25',
  steam: [
    {
      fill: circle(12, 12, 12),
      paint: {
        from: [12, 0],
        to: [12, 24],
        colours: [
          ['#111d2e', 0],
          ['#051839', 21.2],
          ['#0a1b48', 40.7],
          ['#132e62', 58.1],
          ['#144b7e', 73.8],
          ['#136497', 87.3],
          ['#1387b8', 100],
        ],
      },
    },
    { fill: 'M8.4 16.8a3.7 3.7 0 0 1-.5-7.36 4.8 4.8 0 0 1 9.2 1 3.25 3.25 0 0 1-.5 6.36z', paint: 'white' },
  ],
  /** The logo of the product family, with solid and hollow parts. */
  nimbrel: {
    fill: 'M3.4 3.75h4.1v16.5H3.4zM9.4 12h4.85L21 20.25h-4.9zM9.4 12l6.7-8.25H21L14.25 12zM11.9 10.8h1.8l4.75-5.85H16.7z',
  },
  tarvex: {
    fill: 'M3 3.75h8.2v4.1H3zM12.8 3.75H21v4.1h-8.2zM13.9 4.85v1.9h6v-1.9zM9.95 9.45h4.1v10.8h-4.1z',
  },
  solsten: { line: circle(12, 12, 8), fill: 'M4 12a8 8 0 0 0 16 0z' },
  jira: [
    { fill: box(3, 3, 4.9, 18, 1), paint: '#2684FF' },
    {
      fill: box(9.5, 3, 4.9, 12.5, 1),
      paint: { from: [12, 15], to: [12, 3], colours: ['#0052CC', '#2684FF'] },
    },
    {
      fill: box(16, 3, 4.9, 7.5, 1),
      paint: { from: [18, 11], to: [18, 3], colours: ['#0052CC', '#2684FF'] },
    },
  ],
} satisfies Record<string, Drawing>
