import { expect, test, vi } from 'vitest'

import type { AppVars } from '../../../../shared/frame/app-vars.ts'
import { AppVarsContext } from '../../../foundation/bridge/app-vars.ts'
import { UICustomizationContext } from '../../../foundation/customization/customization.tsx'
import { installPageShell } from '../../../foundation/testing/page-shell.ts'
import { standInWindow } from '../../stand-in-window.ts'
import { act, click, find, findAll, render } from '../../testing.tsx'
import { ActionBar } from './action-bar.tsx'
import { FramelessTitleBar, FrameWithTitleBar } from './frame.tsx'
import { KelvoLogoWithTag } from './kelvo-logo-with-tag.tsx'

/**
 * Call this before rendering, because the components read the window and subscribe to it as they
 * mount. The returned array fills up as buttons are pressed, so check it after the clicks.
 */
function showWindow(options?: Parameters<typeof standInWindow>[0]) {
  const { shell, asked } = standInWindow(options)
  installPageShell(shell)
  return asked
}

/**
 * Titles come in document order, so the comparisons check the order of the buttons as well as
 * their presence.
 */
const buttons = () => findAll('button').map(({ title }) => title)

test('the title bar shows the product and its version', () => {
  showWindow()
  const { container, rerender } = render(<FrameWithTitleBar version="1.11.0">page</FrameWithTitleBar>)
  // The icons add no text, so the version runs straight into the page's text.
  expect(container.textContent).toBe('Kelvo Hub v.1.11.0page')
  rerender(
    <UICustomizationContext value={{ overrideProductLabel: 'Comet Hub' }}>
      <FrameWithTitleBar version="2" />
    </UICustomizationContext>,
  )
  expect(container.textContent).toBe('Comet Hub v.2')
  // An empty version counts as none, and the window buttons disappear along with the title.
  rerender(<FrameWithTitleBar version="">page</FrameWithTitleBar>)
  expect(container.textContent).toBe('page')
  expect(buttons()).toEqual([])
})

test("the window buttons reflect the window's state", () => {
  const asked = showWindow({ isMaximized: true })
  render(<ActionBar />)
  expect(buttons()).toEqual(['Minimize to tray', 'Minimize', 'Unmaximize', 'Quit application'])
  click(find('button[title=Unmaximize]'))
  expect(buttons()).toEqual(['Minimize to tray', 'Minimize', 'Maximize', 'Quit application'])
  click(find('button[title="Quit application"]'))
  expect(asked).toEqual(['unmaximize', 'quit'])
})

test('a double click that began on another element does not quit the hub', () => {
  const asked = showWindow()
  render(<ActionBar />)
  // Dispatches the events itself to control detail, the browser's count of clicks in a row.
  const press = (element: Element, detail: number) => {
    element.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, detail }))
    act(() => void element.dispatchEvent(new MouseEvent('click', { bubbles: true, detail })))
  }
  const quit = find('button[title="Quit application"]')
  // The first half of the double click lands on the body and the second on the quit button with
  // detail 2, which must do nothing. The later press with detail 1 starts on the button itself and
  // quits.
  press(document.body, 1)
  press(quit, 2)
  expect(asked).toEqual([])
  press(quit, 1)
  expect(asked).toEqual(['quit'])
})

test.each([
  [true, 'hide'],
  [false, 'close'],
])('with a tray: %s, "minimize to tray" calls %s', (hasTray, operation) => {
  const asked = showWindow({ hasTray })
  render(<ActionBar />)
  click(find('button[title="Minimize to tray"]'))
  expect(asked).toEqual([operation])
})

test('a window of a fixed size has buttons only for its handlers, and none to resize', () => {
  const onClose = vi.fn()
  // The two resize handlers are there to prove that they add no buttons.
  const handlers = { onMinimize: vi.fn(), onMaximize: vi.fn(), onUnmaximize: vi.fn(), onClose }
  const { rerender } = render(<FramelessTitleBar />)
  expect(buttons()).toEqual([])
  rerender(<FramelessTitleBar titleBarProps={handlers} />)
  expect(buttons()).toEqual(['Minimize', 'Quit application'])
  click(find('button[title="Quit application"]'))
  // The same handlers with closing disabled: the button is still found, but its click must not
  // count, so onClose stays at the one call from before.
  rerender(<FramelessTitleBar titleBarProps={{ ...handlers, disabledClose: true }} />)
  click(find('button[title="Quit application"]'))
  expect(onClose).toHaveBeenCalledOnce()
})

test.each([
  ['https://develop.kelvo.example', 'DEV'],
  ['https://staging.kelvo.example', 'STG'],
  ['http://develop.kelvo.example', ''],
  ['https://developers.kelvo.example', ''],
  ['https://backend.kelvo.example', ''],
])('the logo for %s has the tag "%s"', (address, tag) => {
  const { container } = render(
    <AppVarsContext value={{ vars: { NIMBREL_BASE_URL: address } } as AppVars}>
      <KelvoLogoWithTag />
    </AppVarsContext>,
  )
  expect(container.textContent).toBe(tag)
  expect(find('img').getAttribute('alt')).toBe('Kelvo Logo')
})
