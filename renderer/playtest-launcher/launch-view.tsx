import { useState } from 'react'
import type { ReactNode } from 'react'

import {
  Accordion,
  Button,
  Dialog,
  DialogBody,
  DialogFooter,
  DialogHeader,
} from '../widgets/screen/screen.ts'
import { isLaunchDone } from './launch-state.ts'
import type { PlaytestState } from './launch-state.ts'
import { findCurrentStep, listSteps } from './launch-steps.ts'
import type { StepName } from './launch-steps.ts'
import { OutputView } from './output-view.tsx'
import styles from './playtest-launcher.module.css'
import { StepLabel } from './step-label.tsx'

interface PlaytestLaunchDialogShellProps {
  /** Without this, the dialog can't be closed. */
  onClose?(): void
  children: ReactNode
}

export const PlaytestLaunchDialogShell = ({ onClose, children }: PlaytestLaunchDialogShellProps) => (
  <Dialog
    className={styles.dialog}
    dialogHeader={<DialogHeader title="Launching game for Playtest" {...(onClose && { onClose })} />}
    dialogBody={children}
  />
)

interface PlaytestLaunchDialogExecutionProps {
  state: PlaytestState
  isAborted: boolean
  onAbort(): void
  onClose(): void
}

/**
 * Shows the steps of a launch, one of them open. The button aborts the launch while it runs, and closes the dialog
 * after that.
 */
export function PlaytestLaunchDialogExecution(props: PlaytestLaunchDialogExecutionProps) {
  const { state, isAborted, onAbort, onClose } = props
  const [chosen, choose] = useState<StepName | null>(null)
  const shown = chosen ?? findCurrentStep(state)
  return (
    <>
      <DialogBody>
        <Accordion.Shell>
          {listSteps(state).map(({ name, label, step }) => (
            <Accordion.Item
              key={name}
              open={name === shown}
              onClick={() => choose(name)}
              header={<StepLabel label={label} {...step} />}
              body={<OutputView rows={step.log} count={step.log.length} />}
            />
          ))}
        </Accordion.Shell>
      </DialogBody>
      <DialogFooter>
        {isLaunchDone(state) ? (
          <Button fixed onClick={onClose}>
            Close
          </Button>
        ) : (
          <Button fixed buttonVariant="destructive" disabled={isAborted} onClick={onAbort}>
            {isAborted ? 'Aborting...' : 'Abort'}
          </Button>
        )}
      </DialogFooter>
    </>
  )
}
