import { expect, test } from 'vitest'

import { placeOnForcedSide, placeTowardsMiddle } from './viewport-placement.ts'

const page = { width: 1000, height: 800 }
const boxAround = (x: number, y: number, width = 200, height = 20) => ({
  left: x - width / 2,
  top: y - height / 2,
  width,
  height,
})

test.each([
  { where: 'the left, almost level', anchor: boxAround(110, 420), expected: { left: 224, bottom: 370 } },
  { where: 'the top left', anchor: boxAround(200, 50), expected: { top: 74, left: 100 } },
  { where: 'the bottom right', anchor: boxAround(800, 750), expected: { bottom: 74, right: 100 } },
  { where: 'right', anchor: boxAround(890, 390), expected: { right: 224, top: 380 } },
  { where: 'the exact middle', anchor: boxAround(500, 400), expected: { left: 614, bottom: 390 } },
])('the box of an anchor at $where opens towards the middle of the page', ({ anchor, expected }) => {
  expect(placeTowardsMiddle(anchor, page, 14)).toEqual(expected)
})

test('a direction exactly on a corner belongs to the next side clockwise', () => {
  // With its margin the anchor is a square, so the middle of the page is on its diagonals.
  const square = (x: number, y: number) => boxAround(x, y, 86, 86)
  expect(Object.keys(placeTowardsMiddle(square(400, 300), page, 14))).toEqual(['top', 'left'])
  expect(Object.keys(placeTowardsMiddle(square(600, 300), page, 14))).toEqual(['right', 'top'])
  expect(Object.keys(placeTowardsMiddle(square(600, 500), page, 14))).toEqual(['bottom', 'right'])
  expect(Object.keys(placeTowardsMiddle(square(400, 500), page, 14))).toEqual(['left', 'bottom'])
})

test.each([
  ['top', { left: 450, top: 336 }],
  ['bottom', { left: 450, top: 424 }],
  ['left', { left: 286, top: 380 }],
  ['right', { left: 614, top: 380 }],
  ['topLeft', { left: 336, top: 336 }],
] as const)('a box can be forced to the %s', (side, expected) => {
  const anchor = boxAround(500, 400)
  expect(placeOnForcedSide(side, anchor, { width: 100, height: 40 }, 14)).toEqual(expected)
})
