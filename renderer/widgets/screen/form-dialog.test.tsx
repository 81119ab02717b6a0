/*
 * Checks which callbacks a form dialog calls, and in which order, for Enter and for each of its
 * buttons. Every case renders the dialog with other props and compares the recorded calls with the
 * expected list.
 */
import type { ComponentProps } from 'react'
import { expect, test } from 'vitest'

import { click, find, findAll, press, render } from '../testing.tsx'
import { FormDialog } from './form-dialog.tsx'

/** Presses Enter, then clicks every button, and returns what was called. */
function tryAll(props: Partial<ComponentProps<typeof FormDialog>>) {
  const done: string[] = []
  render(
    <FormDialog
      title="Rename"
      action="Save"
      onAction={() => done.push('act')}
      onClose={() => done.push('close')}
      {...props}
    >
      <input />
    </FormDialog>,
  )
  // Enter comes first, so a leading "act" stems from the keyboard. The callbacks only record, so
  // the dialog stays open for the clicks that follow.
  press(find('input'), 'Enter')
  for (const button of findAll('button')) click(button)
  return done
}

// The ready form gives "act" for Enter, then "close" for the icon, "act" for the main button and
// "close" for Cancel.
test.each([
  { case: 'that is ready', props: {}, done: ['act', 'close', 'act', 'close'] },
  { case: 'that is incomplete', props: { onAction: undefined }, done: ['close', 'close'] },
  { case: 'that is busy', props: { isBusy: true }, done: [] },
  {
    case: 'whose work continues after it closes',
    props: { isBusy: true, canLeaveWork: true },
    done: ['close', 'close'],
  },
  // Members who press Enter a moment too late must not delete anything.
  { case: 'that only asks a question', props: { isQuestion: true }, done: ['close', 'act', 'close'] },
])('in a form $case, Enter and the buttons call the right functions', ({ props, done }) => {
  expect(tryAll(props)).toEqual(done)
})
