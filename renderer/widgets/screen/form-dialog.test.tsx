import type { ComponentProps } from 'react'
import { expect, test } from 'vitest'

import { click, find, findAll, press, render } from '../testing.tsx'
import { FormDialog } from './form-dialog.tsx'

/** What each way of going on does, one after the other. */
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
  press(find('input'), 'Enter')
  for (const button of findAll('button')) click(button)
  return done
}

test.each([
  { case: 'that is ready', props: {}, done: ['act', 'close', 'act', 'close'] },
  { case: 'in which something is missing', props: { onAction: undefined }, done: ['close', 'close'] },
  { case: 'at work', props: { isBusy: true }, done: [] },
  {
    case: 'at work that goes on without it',
    props: { isBusy: true, canLeaveWork: true },
    done: ['close', 'close'],
  },
  // Whoever presses Enter a moment too late must not delete anything.
  { case: 'that only asks', props: { isQuestion: true }, done: ['close', 'act', 'close'] },
])('Enter and the buttons of a form $case', ({ props, done }) => {
  expect(tryAll(props)).toEqual(done)
})
