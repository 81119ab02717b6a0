import { expect, test } from 'vitest'

import { whatsNewHelper } from './seen-news.ts'

test('dismissed news stays dismissed', () => {
  localStorage.setItem('whatsNewRemoved', '{')
  expect(whatsNewHelper.getRemovedWhatsNew()).toEqual([])
  whatsNewHelper.setRemovedWhatsNew(['a'])
  whatsNewHelper.setRemovedWhatsNew(['a'])
  expect(whatsNewHelper.getRemovedWhatsNew()).toEqual(['a', 'a'])
  localStorage.clear()
})
