/*
 * Checks how dialogs of both kits open, stack, handle the focus and close, and then what the
 * ready-made confirmations add to them. A dialog is open for as long as its owner renders it, so
 * the tests open and close by rendering, and callbacks only record what was asked for. Most of the
 * general tests render inside a provided container, while the confirmations are rendered without
 * one.
 */
import { useState } from 'react'
import type { ReactNode } from 'react'
import { expect, test, vi } from 'vitest'

import { Dialog as CoreDialog, DialogHeader as CoreDialogHeader } from '../corelib/dialog.tsx'
import { click, find, findAll, press, render } from '../testing.tsx'
import { ConfirmationChangeDialog } from './confirmation-change-dialog.tsx'
import { ConfirmationDeleteDialog } from './confirmation-delete-dialog.tsx'
import { ConfirmationDialog } from './confirmation-dialog.tsx'
import { Dialog, DialogHeader, DialogRootElement } from './dialog.tsx'
import { InformationDialog } from './information-dialog.tsx'

/**
 * Supplies the container element into which the app dialogs are placed.
 */
const inPage = (node: ReactNode) => (
  <DialogRootElement.ProvideFromNewElement>{node}</DialogRootElement.ProvideFromNewElement>
)
/**
 * Falls back to the title, because a button with only an icon has no text.
 */
const buttons = () => findAll('button').map((button) => button.textContent || button.title)
const isOff = (name: string) => (find('button', name) as HTMLButtonElement).disabled

test.each([
  ['app', <Dialog key="app" dialogHeader={<DialogHeader title="Delete" />} />],
  ['core', <CoreDialog key="core" dialogHeader={<CoreDialogHeader title="Delete" />} />],
])('nothing but its owner closes a dialog of the %s kit', (_, dialog) => {
  const { unmount } = render(inPage(dialog))
  const box = find('[role=dialog]', 'Delete')
  // A header with just a title brings no close button.
  expect(buttons()).toEqual([])
  press(box, 'Escape')
  // The parent is the area around the box, so this is a click beside the dialog.
  click(box.parentElement!)
  expect(findAll('[role=dialog]')).toHaveLength(1)
  unmount()
  expect(findAll('[role=dialog]')).toHaveLength(0)
})

test('a dialog opens in its container, and in the body without one', () => {
  const { rerender } = render(inPage(<Dialog />))
  expect(find('.NIMBREL-DIALOG-ROOT-ELEMENT [role=dialog]')).toBeTruthy()
  // Leaves out the provider, so the dialog has to fall back to the body.
  rerender(<Dialog />)
  expect(find('body > div > .app-region-no-drag > [role=dialog]')).toBeTruthy()
  rerender(<CoreDialog dialogChildren="after" isWebStyle />)
  expect(find('body > #dialogWrapper .commonDialog.default.web-style').textContent).toBe('after')
})

// The `order` styles only tell the two boxes apart; what counts is their sequence in the document.
// The upper dialog is nested in the body of the lower one, so both mount in one step. React runs
// the effects of children before those of their parents, which makes this the case where the
// sequence could turn round.
test('a dialog that was opened later lies on top, also when both open at once', () => {
  const dialogs = () => findAll('[role=dialog]').map((box) => box.getAttribute('style'))
  const upper = <Dialog style={{ order: 2 }} />
  const { rerender } = render(inPage(<Dialog style={{ order: 1 }} dialogBody={upper} />))
  expect(dialogs()).toEqual(['order: 1;', 'order: 2;'])
  rerender(inPage(<Dialog style={{ order: 1 }} />))
  expect(dialogs()).toEqual(['order: 1;'])
})

/**
 * A small owner that removes the dialog when asked to close, as the test of the returning focus
 * needs.
 */
function DeletingScreen() {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <button type="button" onClick={() => setIsOpen(true)}>
        Open
      </button>
      {isOpen && (
        <ConfirmationDeleteDialog
          titleDialog="Delete track"
          bodyDialog={<input aria-label="Name" />}
          onDelete={() => {}}
          onClose={() => setIsOpen(false)}
        />
      )}
    </>
  )
}

test('the focus moves into a dialog, goes round in it, and returns', () => {
  render(inPage(<DeletingScreen />))
  const opener = find('button', 'Open')
  // A click sent by script does not move the focus, so the opener is focused by hand to have a
  // place to return to.
  opener.focus()
  click(opener)
  // The box itself gets the focus, not the input in its body.
  expect(document.activeElement).toBe(find('[role=dialog]', 'Delete track'))
  // Going back from the box wraps to the last control, "Cancel", and going forward from there
  // wraps to the first, "Close".
  press(document.activeElement!, 'Tab', { shiftKey: true })
  expect(document.activeElement).toBe(find('button', 'Cancel'))
  press(document.activeElement!, 'Tab')
  expect(document.activeElement).toBe(find('button', 'Close'))
  click(find('button', 'Cancel'))
  expect(document.activeElement).toBe(opener)
})

// React events bubble through the component tree, even out of a portal, so the outer dialog also
// sees keys pressed in the inner one. It has no controls of its own to move the focus to and must
// not claim the key.
test('a dialog without controls leaves the keys of a dialog opened from it alone', () => {
  const confirmation = (
    <ConfirmationDeleteDialog titleDialog="Delete" bodyDialog="" onDelete={() => {}} onClose={() => {}} />
  )
  render(inPage(<Dialog dialogHeader={<DialogHeader title="Settings" />} dialogBody={confirmation} />))
  find('button', 'Close').focus()
  // It must be cancelable, or `defaultPrevented` would stay false whatever the dialogs did.
  const tab = new KeyboardEvent('keydown', { key: 'Tab', bubbles: true, cancelable: true })
  document.activeElement!.dispatchEvent(tab)
  // "Close" is not the last control of the inner dialog, so the browser is left to move the focus.
  expect(tab.defaultPrevented).toBe(false)
})

test('while it deletes, only the deleting button is locked', () => {
  const [onDelete, onClose] = [vi.fn(), vi.fn()]
  const props = { titleDialog: 'Delete', bodyDialog: 'Really?', onDelete, onClose }
  const { rerender } = render(<ConfirmationDeleteDialog {...props} deleteBtnText="Clear Cache" />)
  expect(buttons()).toEqual(['Close', 'Clear Cache', 'Cancel'])
  rerender(<ConfirmationDeleteDialog {...props} isLoading />)
  // Found by its position between "Close" and "Cancel", so the check does not rely on its text
  // while busy.
  click(findAll('button')[1]!)
  expect(onDelete).not.toHaveBeenCalled()
  click(find('button', 'Cancel'))
  click(find('button', 'Close'))
  // One call from each of the two buttons, which both still work.
  expect(onClose).toHaveBeenCalledTimes(2)
})

test('confirmations ask with their own words, or with "Change" and "Cancel"', () => {
  const props = { titleDialog: 'Sure?', bodyDialog: '', onAccept: vi.fn(), onClose: vi.fn() }
  const { rerender } = render(<ConfirmationDialog {...props} />)
  expect(buttons()).toEqual(['Change', 'Cancel'])
  // Has the same default texts, but no properties to replace them.
  rerender(<ConfirmationChangeDialog {...props} />)
  expect(buttons()).toEqual(['Change', 'Cancel'])
  rerender(<ConfirmationDialog {...props} confirmButtonText="Connect" disabled />)
  expect(buttons()).toEqual(['Connect', 'Cancel'])
  expect([isOff('Connect'), isOff('Cancel')]).toEqual([true, false])
})

test('an information dialog may do without its footer', () => {
  const props = { titleDialog: 'Notes', bodyDialog: '', onClose: vi.fn() }
  const { rerender } = render(<InformationDialog {...props} />)
  expect(findAll('footer button')).toHaveLength(1)
  rerender(<InformationDialog {...props} isShowCloseButton={false} />)
  expect(findAll('footer')).toHaveLength(0)
  // Without the footer, the close button in the header is still there.
  expect(buttons()).toEqual(['Close'])
})
