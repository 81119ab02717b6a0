import { useState } from 'react'
import type { ReactNode } from 'react'
import { expect, test, vi } from 'vitest'

import { Dialog as CoreDialog, DialogHeader as CoreDialogHeader } from '../../corelib/dialogs/dialog.tsx'
import { SelectInput } from '../../corelib/selects/select-input.tsx'
import { act, click, find, findAll, press, render } from '../../testing.tsx'
import { ConfirmationChangeDialog } from './confirmation-change-dialog.tsx'
import { ConfirmationDeleteDialog } from './confirmation-delete-dialog.tsx'
import { ConfirmationDialog } from './confirmation-dialog.tsx'
import { Dialog, DialogHeader, DialogRootElement } from './dialog.tsx'
import { DropdownMenu } from '../menus/dropdown-menu.tsx'
import { InformationDialog } from './information-dialog.tsx'

const inPage = (node: ReactNode) => (
  <DialogRootElement.ProvideFromNewElement>{node}</DialogRootElement.ProvideFromNewElement>
)
const buttons = () => findAll('button').map((button) => button.textContent || button.title)
const isOff = (name: string) => (find('button', name) as HTMLButtonElement).disabled

test.each([
  ['app', <Dialog key="app" dialogHeader={<DialogHeader title="Delete" />} />],
  ['core', <CoreDialog key="core" dialogHeader={<CoreDialogHeader title="Delete" />} />],
])('a dialog of the %s kit is closed only by its owner', (_, dialog) => {
  const { unmount } = render(inPage(dialog))
  const box = find('[role=dialog]', 'Delete')
  expect(buttons()).toEqual([])
  press(box, 'Escape')
  click(box.parentElement!)
  expect(findAll('[role=dialog]')).toHaveLength(1)
  unmount()
  expect(findAll('[role=dialog]')).toHaveLength(0)
})

test('a dialog that only shows something reports Escape and clicks beside it', () => {
  const onDismiss = vi.fn()
  render(inPage(<Dialog onDismiss={onDismiss} dialogBody={<input />} />))
  const box = find('[role=dialog]')
  const pressMouse = (element: Element) =>
    element.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }))
  pressMouse(find('input'))
  pressMouse(box)
  expect(onDismiss).not.toHaveBeenCalled()
  pressMouse(box.parentElement!)
  expect(onDismiss).toHaveBeenCalledTimes(1)
  // The focus may be on the body.
  press(document.body, 'Escape')
  expect(onDismiss).toHaveBeenCalledTimes(2)
})

test('Escape does not close a dialog below another one', () => {
  const onDismiss = vi.fn()
  const question = (
    <ConfirmationDialog
      key="question"
      titleDialog="Quit?"
      bodyDialog=""
      onAccept={() => {}}
      onClose={() => {}}
    />
  )
  const { rerender } = render(inPage([<Dialog key="record" onDismiss={onDismiss} />, question]))
  press(find('button', 'Cancel'), 'Escape')
  expect(onDismiss).not.toHaveBeenCalled()
  rerender(inPage([<Dialog key="record" onDismiss={onDismiss} />]))
  press(document.body, 'Escape')
  expect(onDismiss).toHaveBeenCalledOnce()
})

test.each([
  ['a menu', <DropdownMenu key="menu" items={<p>Edit</p>} />],
  ['a select', <SelectInput key="select" options={[{ label: 'Edit', value: 1 }]} />],
])('Escape closes %s before the dialog around it', (_, menu) => {
  const onDismiss = vi.fn()
  render(inPage(<Dialog onDismiss={onDismiss} dialogBody={menu} />))
  const field = find('button, input')
  if (field instanceof HTMLInputElement) press(field, 'ArrowDown')
  else click(field)
  expect(document.body.textContent).toContain('Edit')
  press(field, 'Escape')
  expect([document.body.textContent?.includes('Edit'), onDismiss.mock.calls.length]).toEqual([false, 0])
  press(field, 'Escape')
  expect(onDismiss).toHaveBeenCalledOnce()
})

test('a dialog is rendered into its container, or into the body without one', () => {
  const { rerender } = render(inPage(<Dialog />))
  expect(find('.NIMBREL-DIALOG-ROOT-ELEMENT [role=dialog]')).toBeTruthy()
  rerender(<Dialog />)
  expect(find('body > div > .app-region-no-drag > [role=dialog]')).toBeTruthy()
  rerender(<CoreDialog dialogChildren="after" isWebStyle />)
  expect(find('body > #dialogWrapper .commonDialog.default.web-style').textContent).toBe('after')
})

test('a dialog that was opened later is on top, even when both open at the same time', () => {
  const dialogs = () => findAll('[role=dialog]').map((box) => box.getAttribute('style'))
  const upper = <Dialog style={{ order: 2 }} />
  const { rerender } = render(inPage(<Dialog style={{ order: 1 }} dialogBody={upper} />))
  expect(dialogs()).toEqual(['order: 1;', 'order: 2;'])
  rerender(inPage(<Dialog style={{ order: 1 }} />))
  expect(dialogs()).toEqual(['order: 1;'])
})

test.each([
  ['in a field submits the dialog', <input key="field" />, 1],
  [
    'in a field with its own form does not',
    <form key="form">
      <input />
    </form>,
    0,
  ],
  ['in an inner dialog does not', <Dialog key="dialog" dialogBody={<input />} />, 0],
])('Enter %s', (_, body, times) => {
  const onSubmit = vi.fn()
  render(inPage(<Dialog dialogBody={body} onSubmit={onSubmit} />))
  // This Enter belongs to an input method.
  press(find('input'), 'Enter', { isComposing: true })
  // The key is still held down after it chose something or opened the dialog.
  press(find('input'), 'Enter', { repeat: true })
  expect(onSubmit).not.toHaveBeenCalled()
  press(find('input'), 'Enter')
  expect(onSubmit).toHaveBeenCalledTimes(times)
})

function RenamingScreen() {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <button type="button" onClick={() => setIsOpen(true)}>
        Rename
      </button>
      {isOpen && <Dialog dialogBody={<input autoFocus />} onSubmit={() => setIsOpen(false)} />}
    </>
  )
}

test('Enter that closes a dialog does not press the button that had opened it', () => {
  render(inPage(<RenamingScreen />))
  const opener = find('button', 'Rename')
  opener.focus()
  click(opener)
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  act(() => void find('input').dispatchEvent(enter))
  // A browser then presses the focused button, unless the event was cancelled.
  expect([document.activeElement, enter.defaultPrevented]).toEqual([opener, true])
})

function DeletingScreen({ autoFocus = false }) {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <button type="button" onClick={() => setIsOpen(true)}>
        Open
      </button>
      {isOpen && (
        <ConfirmationDeleteDialog
          titleDialog="Delete track"
          bodyDialog={<input aria-label="Name" autoFocus={autoFocus} />}
          onDelete={() => {}}
          onClose={() => setIsOpen(false)}
        />
      )}
    </>
  )
}

test('the focus moves into a dialog, stays inside it, and returns', () => {
  render(inPage(<DeletingScreen />))
  const opener = find('button', 'Open')
  opener.focus()
  click(opener)
  expect(document.activeElement).toBe(find('[role=dialog]', 'Delete track'))
  press(document.activeElement!, 'Tab', { shiftKey: true })
  expect(document.activeElement).toBe(find('button', 'Cancel'))
  press(document.activeElement!, 'Tab')
  expect(document.activeElement).toBe(find('button', 'Close'))
  // This happens when a focused message beside the button is closed.
  find('button', 'Close').blur()
  press(document.body, 'Tab')
  expect(document.activeElement).toBe(find('[role=dialog]', 'Delete track'))
  click(find('button', 'Cancel'))
  expect(document.activeElement).toBe(opener)
})

test('the focus also returns when a field in the dialog had autofocus', () => {
  render(inPage(<DeletingScreen autoFocus />))
  const opener = find('button', 'Open')
  opener.focus()
  click(opener)
  expect(document.activeElement).toBe(find('input', 'Name'))
  click(find('button', 'Cancel'))
  expect(document.activeElement).toBe(opener)
})

test('a dialog without controls does not handle the keys of a dialog opened from it', () => {
  const confirmation = (
    <ConfirmationDeleteDialog titleDialog="Delete" bodyDialog="" onDelete={() => {}} onClose={() => {}} />
  )
  render(inPage(<Dialog dialogHeader={<DialogHeader title="Settings" />} dialogBody={confirmation} />))
  find('button', 'Close').focus()
  const tab = new KeyboardEvent('keydown', { key: 'Tab', bubbles: true, cancelable: true })
  document.activeElement!.dispatchEvent(tab)
  expect(tab.defaultPrevented).toBe(false)
})

test('only the deleting button is disabled during a deletion', () => {
  const [onDelete, onClose] = [vi.fn(), vi.fn()]
  const props = { titleDialog: 'Delete', bodyDialog: 'Really?', onDelete, onClose }
  const { rerender } = render(<ConfirmationDeleteDialog {...props} deleteBtnText="Clear Cache" />)
  expect(buttons()).toEqual(['Close', 'Clear Cache', 'Cancel'])
  rerender(<ConfirmationDeleteDialog {...props} isLoading />)
  click(findAll('button')[1]!)
  expect(onDelete).not.toHaveBeenCalled()
  click(find('button', 'Cancel'))
  click(find('button', 'Close'))
  expect(onClose).toHaveBeenCalledTimes(2)
})

test('confirmations have their own button texts, or "Change" and "Cancel"', () => {
  const props = { titleDialog: 'Sure?', bodyDialog: '', onAccept: vi.fn(), onClose: vi.fn() }
  const { rerender } = render(<ConfirmationDialog {...props} />)
  expect(buttons()).toEqual(['Change', 'Cancel'])
  rerender(<ConfirmationChangeDialog {...props} />)
  expect(buttons()).toEqual(['Change', 'Cancel'])
  rerender(<ConfirmationDialog {...props} confirmButtonText="Connect" disabled />)
  expect(buttons()).toEqual(['Connect', 'Cancel'])
  expect([isOff('Connect'), isOff('Cancel')]).toEqual([true, false])
})

test('the footer of an information dialog is optional', () => {
  const props = { titleDialog: 'Notes', bodyDialog: '', onClose: vi.fn() }
  const { rerender } = render(<InformationDialog {...props} />)
  expect(findAll('footer button')).toHaveLength(1)
  rerender(<InformationDialog {...props} isShowCloseButton={false} />)
  expect(findAll('footer')).toHaveLength(0)
  expect(buttons()).toEqual(['Close'])
})
