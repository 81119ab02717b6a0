/*
 * Renders shared widgets and checks what a member would notice: texts, roles, focus and the chosen
 * tiles. The cases cover the failed state, arrow keys in choice tiles, the limits of the counter
 * and the label of a button. `Ways` holds the state that the tiles need for the keyboard test.
 */
import { useState } from 'react'
import { expect, test, vi } from 'vitest'

import { FetchErrorNetwork } from '../../../shared/request/failures.ts'
import { Button } from '../corelib/button.tsx'
import { click, find, findAll, press, render } from '../testing.tsx'
import { ChoiceTile, ChoiceTiles, Counter, FailedState } from './screen.ts'

test('a failed state shows its own text or that of the error, and a refresh button where a retry can help', () => {
  const refresh = vi.fn()
  const error = FetchErrorNetwork.make({})
  const { rerender } = render(<FailedState error={error} label="Versions" onRefresh={refresh} />)
  // `textContent` joins title, message and button label without spaces, hence "again." directly
  // before "Refresh".
  expect(find('[role=alert]').textContent).toMatch(/^Network error.+try again\.Refresh$/)
  click(find('button', 'Refresh'))
  expect(refresh).toHaveBeenCalledOnce()
  // A given title also suppresses the message derived from the error, and without `onRefresh`
  // there is no button, so only the title remains.
  rerender(<FailedState error={error} title="Error 503" />)
  expect(find('[role=alert]').textContent).toBe('Error 503')
})

/**
 * Starts with A chosen and B disabled, so that a step from A has a tile to skip.
 */
function Ways({ isSingle }: { isSingle: boolean }) {
  const [chosen, setChosen] = useState('A')
  return (
    <ChoiceTiles label="Ways" columns={3} isSingle={isSingle}>
      {['A', 'B', 'C'].map((name) => (
        <ChoiceTile
          key={name}
          isChosen={name === chosen}
          disabled={name === 'B'}
          onClick={() => setChosen(name)}
        >
          {name}
        </ChoiceTile>
      ))}
    </ChoiceTiles>
  )
}

test('the arrow keys choose among single-choice tiles and skip disabled ones', () => {
  // A function, because the page must be read again after each key press.
  const chosen = () => findAll('[aria-checked=true]').map(({ textContent }) => textContent)
  const { rerender } = render(<Ways isSingle />)
  find('[role=radio]', 'A').focus()
  press(document.activeElement!, 'ArrowRight')
  // B is passed over, and both the choice and the focus land on C.
  expect([chosen(), document.activeElement!.textContent]).toEqual([['C'], 'C'])
  // From C, the last tile, the next step wraps round to A.
  press(document.activeElement!, 'ArrowRight')
  expect(chosen()).toEqual(['A'])

  // The rerender keeps the state, so A is still chosen. As checkboxes, the tiles must not change
  // when an arrow key is pressed.
  rerender(<Ways isSingle={false} />)
  find('[role=checkbox]', 'A').focus()
  press(document.activeElement!, 'ArrowRight')
  expect(chosen()).toEqual(['A'])
})

test('a counter is hidden at 0 and never shows more than 99+', () => {
  const { container } = render([0, 7, 120].map((count) => <Counter key={count} count={count} />))
  // The count of 0 leaves no element at all, so three counters give two children.
  expect([...container.children].map(({ textContent }) => textContent)).toEqual(['7', '99+'])
})

test('the label of a button stays one text beside its icon', () => {
  // JSX splits this label into four children: "Page ", 3, " of " and 10. They must end up in one
  // element after the icon.
  render(
    <Button icon={<i />}>
      Page {3} of {10}
    </Button>,
  )
  expect([...find('button').children].map(({ textContent }) => textContent)).toEqual(['', 'Page 3 of 10'])
})
