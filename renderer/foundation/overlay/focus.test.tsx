import { StrictMode, useRef } from 'react'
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

test('the focus moves to the control that replaces the focused one, unless the member has moved it elsewhere', async () => {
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

function Dialog() {
  const box = useRef<HTMLDivElement>(null)
  useFocusInside(box)
  return <div ref={box} tabIndex={-1} />
}

interface MenuProps {
  isOpen?: boolean
  /** Whether a dialog is open. The menu entry that opened it is then gone. */
  isAsking?: boolean
}

function Menu({ isOpen = false, isAsking = false }: MenuProps) {
  const panel = useRef<HTMLDivElement>(null)
  useFocusReturn(isOpen, panel)
  return (
    <>
      <button type="button">Actions</button>
      {isOpen && <div ref={panel}>{!isAsking && <button type="button">Connect</button>}</div>}
      {isAsking && <Dialog />}
    </>
  )
}

test("the focus returns to the menu's button when the clicked entry is gone", () => {
  const { rerender } = render(<Menu />)
  buttonOf('Actions').focus()
  rerender(<Menu isOpen />)
  buttonOf('Connect').focus()
  rerender(<Menu isOpen isAsking />)
  rerender(<Menu isAsking />)
  rerender(<Menu />)
  expect(document.activeElement).toBe(buttonOf('Actions'))
})

test('dialogs that reappear together leave the focus in the topmost one', () => {
  function WithQuestion() {
    const box = useRef<HTMLDivElement>(null)
    useFocusInside(box)
    return (
      <>
        <div ref={box} aria-modal tabIndex={-1} />
        <div aria-modal>
          <Dialog />
        </div>
      </>
    )
  }
  const { container } = render(<WithQuestion />)
  expect(container.lastElementChild?.contains(document.activeElement)).toBe(true)
})

test('a dialog that reappears after a network outage has the focus where it was', () => {
  function WithField() {
    const box = useRef<HTMLDivElement>(null)
    useFocusInside(box)
    return (
      <div ref={box} tabIndex={-1}>
        <input autoFocus />
      </div>
    )
  }
  const draw = (isOpen: boolean) => (
    <StrictMode>
      <button type="button">Create</button>
      {isOpen && <WithField />}
    </StrictMode>
  )
  const { rerender } = render(draw(false))
  buttonOf('Create').focus()
  // React runs the cleanups and the effects again, as it does after an outage.
  rerender(draw(true))
  expect(document.activeElement?.tagName).toBe('INPUT')
  rerender(draw(false))
  expect(focused()).toBe('Create')
})
