import { Activity } from 'react'
import { expect, test, vi } from 'vitest'

import { DialogRootElement } from '../../widgets/app/dialogs/dialog.tsx'
import { act, click, find, render, type } from '../../widgets/testing.tsx'
import { AddDevkitDialog } from './add-devkit-dialog.tsx'

test('the dialog also closes if the devkit is added during a network outage, which hides the page', async () => {
  const { promise: adding, resolve: end } = Promise.withResolvers<null>()
  const onClose = vi.fn()
  const makePage = (mode: 'visible' | 'hidden') => (
    <DialogRootElement.ProvideFromNewElement>
      <Activity mode={mode}>
        <AddDevkitDialog known={[]} onAdd={() => adding} onClose={onClose} />
      </Activity>
    </DialogRootElement.ProvideFromNewElement>
  )
  const { rerender } = render(makePage('visible'))
  type(find('input'), '192.0.2.45')
  click(find('button', 'Add'))
  rerender(makePage('hidden'))
  await act(async () => end(null))
  expect(onClose).toHaveBeenCalledOnce()
})
