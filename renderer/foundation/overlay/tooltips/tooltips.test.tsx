import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { act, click, find, hover, press, render } from '../../../widgets/testing.tsx'
import { hideTooltips } from './layer.ts'
import { PopupTooltip } from './popup-tooltip.tsx'
import type { PopupTooltipProps } from './popup-tooltip.tsx'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const advance = (ms: number) => act(() => void vi.advanceTimersByTime(ms))
const bubbles = () => [...document.querySelectorAll('[role=tooltip]')].map(({ textContent }) => textContent)

function renderAnchors(props: Partial<PopupTooltipProps> = {}) {
  render(
    <>
      <button type="button" data-for="hint" data-tip="first">
        <i>one</i>
      </button>
      <button type="button" data-tooltip-id="hint" data-tip="second">
        two
      </button>
      <p id="hint">three</p>
      <h1>elsewhere</h1>
      <PopupTooltip id="hint" {...props}>
        Bubble
      </PopupTooltip>
    </>,
  )
}

test('an anchor can use either attribute or its own id, and all anchors share one bubble', () => {
  renderAnchors({ getContent: (text) => text ?? 'none' })
  hover(find('i'))
  expect(bubbles()).toEqual(['first'])
  hover(find('button', 'two'))
  expect(bubbles()).toEqual(['second'])
  hover(find('p'))
  expect(bubbles()).toEqual(['none'])
  hover(find('h1'))
  expect(bubbles()).toEqual([])
})

test('a delay counts from the first hover, and the tooltip stays closed when the pointer leaves early', () => {
  renderAnchors({ delayShow: 400, delayHide: 100 })
  hover(find('button'))
  advance(300)
  hover(find('i'))
  advance(100)
  expect(bubbles()).toEqual(['Bubble'])
  hover(find('h1'))
  advance(99)
  expect(bubbles()).toEqual(['Bubble'])
  advance(1)
  expect(bubbles()).toEqual([])
  hover(find('button'))
  hover(find('h1'))
  advance(1000)
  expect(bubbles()).toEqual([])
})

test('a clickable bubble stays while the pointer is in it', () => {
  const afterHide = vi.fn()
  renderAnchors({ clickable: true, afterHide })
  hover(find('button'))
  hover(find('h1'))
  advance(50)
  hover(find('[role=tooltip]'))
  advance(1000)
  expect(bubbles()).toEqual(['Bubble'])
  hover(find('h1'))
  advance(1000)
  expect(bubbles()).toEqual([])
  expect(afterHide).toHaveBeenCalledOnce()
})

test('a click tooltip opens and closes with clicks, and ignores clicks inside', () => {
  renderAnchors({ event: 'click' })
  hover(find('button'))
  expect(bubbles()).toEqual([])
  click(find('i'))
  click(find('[role=tooltip]'))
  expect(bubbles()).toEqual(['Bubble'])
  click(find('button'))
  expect(bubbles()).toEqual([])
  click(find('button'))
  click(find('h1'))
  expect(bubbles()).toEqual([])
})

test('Escape, scrolling and hideTooltips close every tooltip', () => {
  renderAnchors()
  const closings = [
    () => press(document.body, 'Escape'),
    () => act(() => void document.dispatchEvent(new Event('scroll'))),
    () => act(hideTooltips),
  ]
  for (const close of closings) {
    hover(find('button'))
    expect(bubbles()).toEqual(['Bubble'])
    close()
    expect(bubbles()).toEqual([])
    hover(find('h1'))
  }
})

test('screen readers read the bubble together with its control', () => {
  renderAnchors()
  hover(find('button'))
  expect(find('button').getAttribute('aria-describedby')).toBe(find('[role=tooltip]').id)
  hover(find('h1'))
  expect(find('button').hasAttribute('aria-describedby')).toBe(false)
})
