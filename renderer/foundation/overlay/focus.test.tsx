import { useRef, useState } from 'react'
import type { ReactNode } from 'react'
import { expect, test, vi } from 'vitest'

import { act, render } from '../testing/render.tsx'
import { keepFocusHere, notByItself, useFocusInside, useFocusReturn } from './focus.ts'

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

function Dialog({ children }: { children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null)
  useFocusInside(box)
  return (
    <div ref={box} tabIndex={-1}>
      {children}
    </div>
  )
}

/** An entry that is no longer offered once it was pressed. */
function Menu() {
  const panel = useRef<HTMLDivElement>(null)
  const [state, setState] = useState<'closed' | 'open' | 'asking'>('closed')
  useFocusReturn(state === 'open', panel)
  return (
    <>
      <button type="button" onClick={() => setState('open')}>
        Actions
      </button>
      {state !== 'closed' && (
        <div ref={panel}>
          {state === 'open' && (
            <button type="button" onClick={() => setState('asking')}>
              Connect
            </button>
          )}
        </div>
      )}
      {state === 'asking' && (
        <Dialog>
          <button type="button" onClick={() => setState('closed')}>
            Cancel
          </button>
        </Dialog>
      )}
    </>
  )
}

test('the focus comes back to a menu of which the pressed entry has gone', () => {
  render(<Menu />)
  for (const name of ['Actions', 'Connect', 'Cancel']) {
    act(() => buttonOf(name).focus())
    act(() => buttonOf(name).click())
  }
  expect(focused()).toBe('Actions')
})
