import { expect, test, vi } from 'vitest'

import { EverythingInView, render } from '../../testing.tsx'
import { EndOfList } from './end-of-list.tsx'

test('a list whose end stays visible loads more, even when another question returns as many rows', () => {
  vi.stubGlobal('IntersectionObserver', EverythingInView)
  const fetchNext = vi.fn()
  const list = (rows: string[], hasNext: boolean) => <EndOfList list={{ rows, hasNext, fetchNext }} />
  const { rerender } = render(list(['Nightly'], false))
  expect(fetchNext).not.toHaveBeenCalled()
  const rows = ['Weekly']
  rerender(list(rows, true))
  rerender(list(rows, true))
  expect(fetchNext).toHaveBeenCalledTimes(1)
  rerender(list(['Monthly'], true))
  expect(fetchNext).toHaveBeenCalledTimes(2)
})
