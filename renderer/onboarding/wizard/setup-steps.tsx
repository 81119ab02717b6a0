import { SetupGameWizardSteps } from '../plan/setup-form.ts'
import type { Step } from '../plan/setup-form.ts'
import { SetupColumns } from '../setup-columns.tsx'
import { ExitGameSetupDialog } from './exit-game-setup-dialog.tsx'
import { LivePreview } from './live-preview.tsx'
import { SetupWizardPanel } from './setup-wizard-panel.tsx'
import { steps } from './steps/steps.ts'
import type { StepProps } from './steps/step-props.ts'
import { useExit } from './use-exit.ts'
import type { ExitOptions } from './use-exit.ts'

interface SetupStepsProps extends StepProps, ExitOptions {
  setStep(step: Step): void
  onStepDone(step: Step): void
  onFinish(): void
}

/** The questions of the current step, beside a preview of the game. */
export function SetupSteps(props: SetupStepsProps) {
  const { state, step, setStep, onStepDone, onFinish } = props
  const exit = useExit(props)
  const { Form, isComplete } = steps[step]
  const place = SetupGameWizardSteps.indexOf(step)
  const goOn = (then: () => void) => () => {
    then()
    onStepDone(step)
  }
  /** A set-up that was saved elsewhere may open at a late step although an earlier one lacks something. */
  const finish = () => {
    const incomplete = SetupGameWizardSteps.find((one) => !steps[one].isComplete(state))
    if (incomplete) setStep(incomplete)
    else goOn(onFinish)()
  }
  return (
    <>
      <SetupColumns
        // Remounts the columns, so that the Tab key starts at the top of each step.
        key={step}
        actions={
          <>
            <SetupWizardPanel.Header currentStep={step} />
            <SetupWizardPanel.Content>
              <Form {...props} />
            </SetupWizardPanel.Content>
            <SetupWizardPanel.Footer
              isHideBack={place === 0}
              isDisabledNext={!isComplete(state)}
              isFinalStep={place === SetupGameWizardSteps.length - 1}
              onClickExit={exit.open}
              onClickBack={() => setStep(SetupGameWizardSteps[place - 1]!)}
              onClickNext={goOn(() => setStep(SetupGameWizardSteps[place + 1]!))}
              onClickFinish={finish}
            />
          </>
        }
        outcome={<LivePreview step={step} state={state} />}
      />
      {exit.isOpen && <ExitGameSetupDialog {...exit.dialog} />}
    </>
  )
}
