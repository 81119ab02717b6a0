/*
 * Tests line breaking, tooltips and expanding texts of both kits in a simulated page. That page
 * has no real layout, so a test pretends that an element is cut off, either one by `pretendCut` or
 * all by `cutEverything`, and then hovers or clicks. `bubble` reads the tooltip that is open
 * afterwards.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { OverflowTooltip } from '../../app/texts/popup-tooltip.tsx'
import { Text as AppText } from '../../app/texts/text.tsx'
import { act, click, find, findAll, hover, pretendCut, render } from '../../testing.tsx'
import { Button } from '../button.tsx'
import { breakAtLength, breakAtWords } from './line-breaks.ts'
import { Text, TruncatedTextTooltip } from './text.tsx'
import { CorelibTooltip } from './tooltip.tsx'
import { TruncatedText } from './truncated-text.tsx'

// Tooltip delays pass only when a test advances the clock.
beforeEach(() => void vi.useFakeTimers())
// Also takes the faked sizes off `HTMLElement.prototype`; otherwise every element in the following
// tests would count as cut off.
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * Gives undefined when no tooltip is open, and searches the whole document, wherever the bubble is
 * mounted.
 */
const bubble = () => document.querySelector('[role=tooltip]')?.textContent
const letters = (count: number) => 'a'.repeat(count)

// In the first case "apple" fills the 5 characters, and the space after it stays, because a match
// cannot begin with one. 200 letters have no inner word end, so only the last 80 match and the
// break lands at the very end. `breakAtLength` cuts them into 80, 80 and 40, and adds no second
// break where one already follows.
test.each([
  [breakAtWords, 'apple grape', 5, 'apple\n grape\n'],
  [breakAtWords, 'one\ntwo', 80, 'one\n\ntwo\n'],
  [breakAtWords, letters(200), 80, `${letters(200)}\n`],
  [breakAtLength, letters(200), 80, `${letters(80)}\n${letters(80)}\n${letters(40)}`],
  [breakAtLength, letters(160), 80, `${letters(80)}\n${letters(80)}\n`],
  [breakAtLength, `${letters(3)}\n${letters(3)}`, 3, `${letters(3)}\n${letters(3)}\n`],
])('each kit breaks lines in its own way', (breakLines, text, length, expected) => {
  expect(breakLines(text, length)).toBe(expected)
})

test.each([
  ['core', Text],
  ['app', AppText],
])('a text of the %s kit has a tooltip only when it is cut off', (_, Kind) => {
  const page = (tooltipText?: string) => (
    <>
      <TruncatedTextTooltip />
      <h1>elsewhere</h1>
      <div id="text">
        <Kind tooltipText={tooltipText}>Build {42}</Kind>
      </div>
    </>
  )
  // The children are the string "Build " and the number 42, which the tooltip has to join.
  const { rerender } = render(page())
  const text = find('#text > *')
  hover(text)
  expect(bubble()).toBeUndefined()
  pretendCut(text)
  hover(text)
  expect(bubble()).toBe('Build 42')
  // Leaves the text, so that the next hover enters it anew.
  hover(find('h1'))
  pretendCut(text, false)
  rerender(page('11 Jan 2027'))
  hover(text)
  expect(bubble()).toBe('11 Jan 2027')
})

// The key keeps the tooltip mounted while the text goes, so the closing comes from the text's own
// cleanup, `rescanTooltips`.
test('the tooltip of a text closes when the text unmounts', () => {
  const { rerender } = render([<TruncatedTextTooltip key="tip" />, <Text key="text" tooltipText="Tip" />])
  hover(find('[data-tip=Tip]'))
  expect(bubble()).toBe('Tip')
  rerender([<TruncatedTextTooltip key="tip" />])
  expect(bubble()).toBeUndefined()
})

// The inner text is an anchor too, but its tooltip declines because nothing is cut. The delay of 0
// replaces the default 400 ms, so no clock has to be advanced.
test('a text that fits leaves the tooltip to the anchor around it', () => {
  render(
    <>
      <TruncatedTextTooltip />
      <CorelibTooltip id="outer" content="Outer" delayShow={0}>
        <Text>Short</Text>
      </CorelibTooltip>
    </>,
  )
  hover(find('[data-tip=Short]'))
  expect(bubble()).toBe('Outer')
})

test('tooltips measure the first child of their anchor, or the anchor itself', () => {
  render(
    <>
      <CorelibTooltip id="box" content="Box" ellipses>
        <b>box</b>
      </CorelibTooltip>
      <p data-for="own">
        <i>own</i>
      </p>
      <OverflowTooltip id="own" ellipses>
        Own
      </OverflowTooltip>
    </>,
  )
  hover(find('b'))
  // Waits out the full delay, so that a missing bubble means that the content fits, not that it is
  // too early.
  act(() => void vi.advanceTimersByTime(400))
  expect(bubble()).toBeUndefined()
  pretendCut(find('b'))
  hover(find('b'))
  act(() => void vi.advanceTimersByTime(399))
  expect(bubble()).toBeUndefined()
  act(() => void vi.advanceTimersByTime(1))
  expect(bubble()).toBe('Box')

  // `OverflowTooltip` measures the paragraph with `data-for`, so a cut child alone opens nothing.
  // It has no delay here.
  pretendCut(find('i'))
  hover(find('i'))
  expect(bubble()).toBeUndefined()
  pretendCut(find('p'))
  hover(find('i'))
  expect(bubble()).toBe('Own')
})

/**
 * A scroll width of 200 in a client width of 100 makes every element overflow sideways.
 */
function cutEverything() {
  vi.spyOn(HTMLElement.prototype, 'scrollWidth', 'get').mockReturnValue(200)
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(100)
}

test('a long text opens in place, can be copied there, and closes on a click elsewhere', async () => {
  cutEverything()
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  const onCopiedText = vi.fn()
  render(
    <Text withShowMore onCopiedText={onCopiedText}>
      The whole name
    </Text>,
  )
  click(find('button', 'Show more'))
  // Writing to the clipboard gives a promise, so the async `act` lets its follow-up run before
  // `onCopiedText` is checked.
  await act(async () => click(find('button', 'Copy')))
  expect(write).toHaveBeenCalledWith('The whole name')
  expect(onCopiedText).toHaveBeenCalledOnce()
  // Copying leaves the panel open.
  expect(findAll('button', 'Close')).toHaveLength(1)
  click(document.body)
  expect(findAll('button', 'Close')).toHaveLength(0)
})

test('a clamped text can be expanded, unless it has a tooltip or shows all its lines', () => {
  cutEverything()
  const { rerender } = render(<TruncatedText text="Notes" />)
  expect(find('.clamped').textContent).toBe('Notes')
  click(find('button', 'Show more'))
  expect(findAll('.clamped')).toHaveLength(0)
  click(find('button', 'Show Less'))
  expect(findAll('.clamped')).toHaveLength(1)
  // 6 lines exceed the maximum of 5, which removes the clamp, and `withTooltip` removes the
  // button. The component still remembers that the text was cut, so the button is not missing for
  // lack of overflow.
  rerender(<TruncatedText text="Notes" withTooltip maxLines={6} />)
  expect(findAll('button, .clamped')).toHaveLength(0)
})

test('a button with a cut-off label shows its own tooltip, or else the whole label', () => {
  const page = (tooltip?: string) => (
    <>
      <TruncatedTextTooltip />
      <Button tooltip={tooltip}>Create playtest</Button>
    </>
  )
  cutEverything()
  const { rerender } = render(page('You may not do this'))
  // Style sheets are not loaded in tests.
  find('button > span').style.textOverflow = 'ellipsis'
  hover(find('button > span'))
  expect(bubble()).toBe('You may not do this')
  // Closes the first tooltip before the button loses its own text.
  hover(document.body)
  rerender(page())
  hover(find('button > span'))
  expect(bubble()).toBe('Create playtest')
})

test('rendering a large table measures none of its texts', () => {
  // One mock serves both widths. Being equal, they make no text count as cut, and any reading of
  // either is recorded.
  const measure = vi.fn(() => 100)
  for (const side of ['scrollWidth', 'clientWidth'] as const) {
    vi.spyOn(HTMLElement.prototype, side, 'get').mockImplementation(measure)
  }
  const texts = Array.from({ length: 200 }, (_, index) => `harbour-${index}`)
  render(
    <>
      <TruncatedTextTooltip />
      {texts.map((text) => [<Text key={text}>{text}</Text>, <AppText key={`${text}, app`}>{text}</AppText>])}
    </>,
  )
  expect(measure).not.toHaveBeenCalled()
  // Proves that the mock is in place: without a reading here, the check above would pass for
  // nothing.
  hover(find('[data-tip=harbour-42]'))
  expect(measure).toHaveBeenCalled()
})
