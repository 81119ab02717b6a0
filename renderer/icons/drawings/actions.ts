/*
 * Holds the drawings for actions as SVG path data on a grid of 24 by 24 units. A plain string is
 * one path, an object separates `line`, `fill` and `cut`, and a list stacks several layers. Parts
 * are joined as strings, which works because each joined part starts with an absolute `M` and so
 * doesn't depend on where the previous one ended. `satisfies` checks the values as drawings but
 * keeps the exact keys, so a misspelt name fails to compile.
 */
import { box, circle, dot } from '../paths.ts'
import type { Drawing } from '../picture.tsx'

/**
 * Reaches from 3 to 21. It is for filled shapes, which have no line around them that would add to
 * the radius.
 */
const disc = circle(12, 12, 9)
/**
 * Reaches from 3.75 to 20.25, the limits that many of the line drawings below keep too. A line of
 * 1.5 units adds 0.75 outside, which gives the same 21 as the disc.
 */
const ring = circle(12, 12, 8.25)
/**
 * The small `l` is relative: 6.75 plus 10.5 is 17.25, so both strokes cross at the centre, 12.
 */
const cross = 'M6.75 6.75l10.5 10.5M17.25 6.75l-10.5 10.5'
const softWhite = 'rgb(255 255 255 / 0.85)'
/**
 * Covers the whole grid and must come first in a list, since SVG paints later shapes over earlier
 * ones. The plus and the minus block share this object.
 */
const block = { fill: box(0, 0, 24, 24, 3), paint: '#262626' }
/**
 * The second half is the first one turned by 180 degrees around (12, 12): the start (10, 14)
 * becomes (14, 10). Change both halves together. The lower right corner stays free for the lock.
 */
const link =
  'M10 14a4 4 0 0 0 5.7 0l3-3A4 4 0 0 0 13 5.3l-1 1M14 10a4 4 0 0 0-5.7 0l-3 3a4 4 0 0 0 5.7 5.7l1-1'
/**
 * A closed outline. The stroke that `edit` adds from (12.75, 6.75) to (17.25, 11.25) ends exactly
 * on the two long sides, so moving these points would detach it.
 */
const pencil = 'M3.75 20.25h4.5l12-12-4.5-4.5-12 12z'
/**
 * Mirrored at y = 12, with rounded corners: the left side runs from 5.51 to 18.49, which add up to
 * 24.
 */
const triangle =
  'M7 5.51a.75.75 0 0 1 1.13-.64l10.98 6.48a.75.75 0 0 1 0 1.3L8.13 19.13A.75.75 0 0 1 7 18.49z'

/** Icons of actions. Arrows mean: down to a line is download, into a tray is update, up from a line is upload. */
export const actions = {
  play: { fill: triangle },
  pause: 'M8.25 5.25v13.5M15.75 5.25v13.5',
  stop: ring + 'M6.2 6.2l11.6 11.6',

  download: 'M12 3.75V15M6.75 9.75 12 15l5.25-5.25M3.75 20.25h16.5',
  upload: 'M12 15.75V4.5M6.75 9.75 12 4.5l5.25 5.25M3.75 20.25h16.5',
  update: 'M12 3.75v10.5M7.5 9.75l4.5 4.5 4.5-4.5M3.75 12.75v7.5h16.5v-7.5',
  updateDisc: { fill: disc, cut: 'M12 7.5v9M8.25 12.75 12 16.5l3.75-3.75' },
  autoDownload: 'M12 3.75V15M7.5 10.5 12 15l4.5-4.5M8.25 20.25h7.5',
  uploadBuild: 'M12 14.25V3.75M7.5 8.25 12 3.75l4.5 4.5M7.5 12.75H3.75v7.5h16.5v-7.5H16.5',
  intoBox: 'M3.75 3.75h16.5v16.5H3.75zM12 7.5v8.25M8.25 12 12 15.75 15.75 12',
  cloudDownload:
    'M7.5 16.5a4.5 4.5 0 0 1-.6-8.96 5.6 5.6 0 0 1 10.8 1.1A4 4 0 0 1 17.25 16.5M12 11.25v9M8.25 16.5 12 20.25l3.75-3.75',

  repair:
    'M15.9 4.15a5.1 5.1 0 0 0-6.5 6.5l-5.65 5.65v3.95H7.7l5.65-5.65a5.1 5.1 0 0 0 6.5-6.5l-3.2 3.2-3.95-3.95z',
  deploy: 'M3.75 12h9.75M9.75 8.25 13.5 12l-3.75 3.75M12.75 3.75h7.5v16.5h-7.5',
  autoPlay: {
    line: 'M20.25 12a8.25 8.25 0 1 1-3-6.35M17.25 2.25v3.75H13.5',
    fill: 'M9.75 8.85a.6.6 0 0 1 .92-.5l4.95 3.15a.6.6 0 0 1 0 1l-4.95 3.15a.6.6 0 0 1-.92-.5z',
  },

  plus: 'M12 5.25v13.5M5.25 12h13.5',
  minus: 'M5.25 12h13.5',
  plusBlock: [block, { line: 'M12 6.75v10.5M6.75 12h10.5', paint: softWhite }],
  minusBlock: [block, { line: 'M6.75 12h10.5', paint: softWhite }],
  close: cross,
  closeOverShadow: [
    { line: 'M8.5 10l7 7M15.5 10l-7 7', paint: 'rgb(0 0 0 / 0.016)' },
    { line: 'M8.5 8.5l7 7M15.5 8.5l-7 7' },
  ],
  closeDisc: { fill: disc, cut: 'M8.6 8.6l6.8 6.8M15.4 8.6l-6.8 6.8' },
  check: 'M4.5 12.75 9 17.25 19.5 6.75',
  /** For icons that are only a few pixels large. */
  smallCheck: 'M3.5 12.4l5.6 5.4L20.5 6.4',
  more: { fill: circle(4.5, 12, 1.5) + circle(12, 12, 1.5) + circle(19.5, 12, 1.5) },
  moreDown: { fill: circle(12, 4.5, 1.5) + circle(12, 12, 1.5) + circle(12, 19.5, 1.5) },
  moreRing: { line: ring, fill: dot(7.5, 12) + dot(12, 12) + dot(16.5, 12) },

  edit: pencil + 'M12.75 6.75l4.5 4.5',
  editSolid: { fill: 'M3 21h5.6L21.3 8.3l-5.6-5.6L3 15.4z', cut: 'M12.4 6l5.6 5.6' },
  editRing: ring + 'M8.25 15.75h2.25l5.25-5.25-2.25-2.25-5.25 5.25z',
  copy: box(8.25, 8.25, 12, 12) + 'M15.75 8.25v-4.5h-12v12h4.5',
  copyRing: ring + box(10.5, 10.5, 5.25, 5.25) + 'M13.5 8.25H8.25v5.25',
  trash: 'M3.75 6.75h16.5M9.75 6.75v-3h4.5v3M5.7 6.75l.9 13.5h10.8l.9-13.5M9.75 10.5v6M14.25 10.5v6',
  refresh: 'M19.5 12a7.5 7.5 0 1 1-2.2-5.3l2.2 2.3M19.5 4.1V9h-4.9',
  share:
    circle(6, 12, 2.25) +
    circle(17.25, 6, 2.25) +
    circle(17.25, 18, 2.25) +
    'M8 10.95l7.25-3.9M8 13.05l7.25 3.9',
  send: 'M20.25 3.75 3.75 9.75l6.75 3.75 3.75 6.75zM20.25 3.75 10.5 13.5',
  link,
  /** The lock is in the corner that the link leaves free. */
  lockedLink: [
    { line: link + 'M17.25 18v-1.5a1.75 1.75 0 0 1 3.5 0V18' },
    { fill: box(15.5, 17.5, 7, 5, 1) },
  ],
  like: 'M7.5 10.5v9.75H3.75V10.5zM7.5 10.5l3.75-6.75c1.6 0 2.5 1 2.5 2.5v3h4.85a1.8 1.8 0 0 1 1.8 2.1l-1.2 7.4a1.8 1.8 0 0 1-1.8 1.5H7.5',
  dislike:
    'M7.5 13.5V3.75H3.75v9.75zM7.5 13.5l3.75 6.75c1.6 0 2.5-1 2.5-2.5v-3h4.85a1.8 1.8 0 0 0 1.8-2.1l-1.2-7.4a1.8 1.8 0 0 0-1.8-1.5H7.5',
  search: circle(10.5, 10.5, 6.75) + 'M15.4 15.4l4.85 4.85',
  filter: 'M3.75 4.5h16.5L14.25 12v8.25l-4.5-3V12z',
  logout: 'M11.25 3.75h-7.5v16.5h7.5M15.75 7.5l4.5 4.5-4.5 4.5M20.25 12H9',

  toTray: { line: 'M20.25 10.5V5.25H3.75v13.5H10.5', fill: box(13.5, 13.5, 7.5, 6) },
  maximize: box(5.25, 5.25, 13.5, 13.5),
  expand: 'M14.25 3.75h6v6M9.75 20.25h-6v-6M19.5 4.5l-6 6M4.5 19.5l6-6',
  restore: box(5.25, 8.25, 10.5, 10.5) + 'M8.25 8.25v-3h10.5v10.5h-3',
} satisfies Record<string, Drawing>
