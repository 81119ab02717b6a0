/*
 * Checks the pure width calculation of a drag, and then the stored widths, including entries that
 * are not valid JSON.
 */
import { expect, test } from 'vitest'

import { followPointer } from './drag.ts'
import { forgetColumnWidth, loadColumnWidth, saveColumnWidth } from './column-widths.ts'

test('a column stays at its minimum width until the pointer has come back', () => {
  let drag = { width: 100, pointerX: 500 }
  // 480 gives 80. 420 would give 20, so the width becomes 60 and `pointerX` stays at 480. 470
  // would give 50 and changes nothing, while 481 gives 61.
  const widths = [480, 420, 300, 470, 481, 490].map((pointerX) => {
    drag = followPointer(drag, pointerX, 60)
    return drag.width
  })
  expect(widths).toEqual([80, 60, 60, 60, 61, 70])
})

test('all columns share one stored entry, and a damaged entry is ignored', () => {
  localStorage.setItem('table_column_width', '{')
  expect(loadColumnWidth('a')).toBe(0)
  saveColumnWidth('a', 120)
  saveColumnWidth('b', 80)
  expect(loadColumnWidth('a')).toBe(120)
  forgetColumnWidth('a')
  expect([loadColumnWidth('a'), loadColumnWidth('b')]).toEqual([0, 80])
  // Forgetting a column must also cope with a damaged entry.
  localStorage.setItem('table_column_width', '[')
  forgetColumnWidth('a')
  expect(loadColumnWidth('a')).toBe(0)
  localStorage.clear()
})
