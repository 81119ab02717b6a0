import clsx from 'clsx'
import { useState } from 'react'

import { useIsOpen, useTask } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { CurrentUser, useAppStateContainer } from '../../foundation/state/state.ts'
import {
  Button,
  ButtonVariant,
  Dialog,
  DialogBody,
  DialogFooter,
  DialogHeader,
  ErrorMessage,
  FormGroup,
  Input,
  InputLabel,
  InputStyles,
} from '../../widgets/screen/screen.ts'
import { findAddressFault } from './addresses.ts'

interface AddDevkitDialogProps {
  /** The addresses of the devkits that were added before. */
  known: readonly string[]
  /** Resolves to the reason why the devkit could not be added, or to null. */
  onAdd(address: string, name: string): Promise<string | null>
  onClose(): void
  /** Also asks for a name. */
  hasName?: boolean
}

/** Returns why the address cannot be added, or null. */
function findFault(address: string, known: readonly string[]): string | null {
  if (address === '') return null
  if (known.includes(address)) return `${address} is already registered`
  return findAddressFault(address)
}

export function AddDevkitDialog({ known, onAdd, onClose, hasName = false }: AddDevkitDialogProps) {
  const [typed, setTyped] = useState('')
  const [name, setName] = useState('')
  const [refusal, setRefusal] = useState<string | null>(null)
  const { isBusy, run } = useTask()
  const notify = useNotify()
  const isOpen = useIsOpen()
  const user = CurrentUser.useBorrowFromContext()
  const container = useAppStateContainer()
  const address = typed.trim()
  // While the devkit is being added, it may already be among the known ones.
  const fault = isBusy ? null : (findFault(address, known) ?? refusal)
  const canAdd = address !== '' && fault === null

  const add = () =>
    run(async () => {
      const why = await onAdd(address, name.trim())
      // The tool may take minutes. The member may have closed the dialog, and somebody else may have signed in.
      if (!isOpen.current) {
        const isSameMember = container.state.app.session?.user_id === user?.userId
        if (why !== null && isSameMember) notify.warn(`${address}: ${why}`)
      } else if (why === null) onClose()
      else setRefusal(why)
    })

  return (
    <Dialog
      onSubmit={canAdd && !isBusy ? add : undefined}
      dialogHeader={<DialogHeader title="Add New Devkit" onClose={onClose} />}
      dialogBody={
        <DialogBody>
          <FormGroup>
            <Input
              inputLabel={<InputLabel label="IP Address" required />}
              disabled={isBusy}
              inputProps={{
                autoFocus: true,
                value: typed,
                className: clsx(fault && InputStyles.hasError),
                onChange({ target }) {
                  setTyped(target.value)
                  setRefusal(null)
                },
              }}
              helperText={fault && <ErrorMessage message={fault} />}
            />
            {hasName && (
              <Input
                inputLabel={<InputLabel label="Device Name" />}
                disabled={isBusy}
                inputProps={{ value: name, onChange: ({ target }) => setName(target.value) }}
              />
            )}
          </FormGroup>
        </DialogBody>
      }
      dialogFooter={
        <DialogFooter>
          <Button
            fixed
            buttonVariant={ButtonVariant.primary}
            disabled={!canAdd}
            isLoading={isBusy}
            onClick={add}
          >
            Add
          </Button>
        </DialogFooter>
      }
    />
  )
}
