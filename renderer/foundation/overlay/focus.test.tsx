import { expect, test, vi } from 'vitest'

import { act, render } from '../testing/render.tsx'
import { keepFocusHere, notByItself } from './focus.ts'

const at = (...names: string[]) => (
  <>
    <button type="button">elsewhere</button>
    <div onFocus={keepFocusHere}>
      <span {...notByItself}>
        <button type="button">Cancel</button>
      </span>
      {names.map((name) => (
        <button key={name} type="button">
          {name}
        </button>
      ))}
    </div>
  </>
)
const buttonOf = (name: string) =>
  [...document.querySelectorAll('button')].find(({ textContent }) => textContent === name)!
const focused = () => document.activeElement?.textContent

test('the focus goes on with the control that takes the place of another, and stays where the member has moved it', async () => {
  const { rerender } = render(at('Download'))
  act(() => buttonOf('Download').focus())
  rerender(at())
  rerender(at('Pause'))
  await vi.waitFor(() => expect(focused()).toBe('Pause'))
  act(() => buttonOf('elsewhere').focus())
  rerender(at('Resume'))
  act(() => buttonOf('elsewhere').blur())
  rerender(at('Play'))
  await vi.waitFor(() => expect(buttonOf('Play')).toBeTruthy())
  expect(document.activeElement).toBe(document.body)
})
