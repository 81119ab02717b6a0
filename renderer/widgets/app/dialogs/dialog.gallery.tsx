import type { ReactNode } from 'react'

import { Section } from '../../../gallery/sheet.tsx'
import { Button } from '../../corelib/button.tsx'
import {
  Dialog as CoreDialog,
  DialogBody as CoreDialogBody,
  DialogFooter as CoreDialogFooter,
  DialogHeader as CoreDialogHeader,
} from '../../corelib/dialogs/dialog.tsx'
import { Stage } from '../../stage.tsx'
import { ConfirmationChangeDialog } from './confirmation-change-dialog.tsx'
import { ConfirmationDeleteDialog } from './confirmation-delete-dialog.tsx'
import { ConfirmationDialog } from './confirmation-dialog.tsx'
import { DialogRootElement } from './dialog.tsx'
import { InformationDialog } from './information-dialog.tsx'
import { PwnedPasswordErrorDialog } from './pwned-password-error-dialog.tsx'

const nothing = () => {}

function Shown({ children, height = 260 }: { children: ReactNode; height?: number }) {
  return (
    <Stage height={height}>
      {(element) => <DialogRootElement.Provide value={element}>{children}</DialogRootElement.Provide>}
    </Stage>
  )
}

export default function DialogPage() {
  return (
    <>
      <Section title="Delete" note="Buttons start at the left; the one that acts comes first.">
        <Shown>
          <ConfirmationDeleteDialog
            titleDialog="Delete track"
            bodyDialog="You are about to delete “Photo mode”."
            onDelete={nothing}
            onClose={nothing}
          />
        </Shown>
        <Shown>
          <ConfirmationDeleteDialog
            titleDialog="Delete track"
            bodyDialog="You are about to delete “Photo mode”."
            onDelete={nothing}
            onClose={nothing}
            isLoading
          />
        </Shown>
      </Section>
      <Section title="Confirm">
        <Shown>
          <ConfirmationDialog
            titleDialog="Connect to a devkit in use"
            bodyDialog="Pell Harrowgate is connected to 10.0.4.21."
            confirmButtonText="Connect"
            onAccept={nothing}
            onClose={nothing}
          />
        </Shown>
        <Shown>
          <ConfirmationChangeDialog
            titleDialog="Change head build"
            bodyDialog="The track will point to harbour-4836."
            onAccept={nothing}
            onClose={nothing}
          />
        </Shown>
      </Section>
      <Section title="Inform">
        <Shown height={340}>
          <InformationDialog
            titleDialog="Release notes"
            bodyDialog={Array.from({ length: 12 }, (_, line) => (
              <p key={line}>{line + 1}. Docks no longer drop their hulls when the tide turns.</p>
            ))}
            onClose={nothing}
          />
        </Shown>
        <Shown height={280}>
          <PwnedPasswordErrorDialog onButtonClick={nothing} />
        </Shown>
      </Section>
      <Section title="Core kit">
        <Stage height={260} id="dialogWrapper">
          {() => (
            <CoreDialog
              isWebStyle
              dialogHeader={<CoreDialogHeader title="Create ticket" onClose={nothing} />}
              dialogBody={<CoreDialogBody>The tracker gets the call stack and the log.</CoreDialogBody>}
              dialogFooter={
                <CoreDialogFooter>
                  <Button fixed>Create</Button>
                  <Button buttonVariant="secondary" fixed>
                    Cancel
                  </Button>
                </CoreDialogFooter>
              }
            />
          )}
        </Stage>
      </Section>
    </>
  )
}
