import { useEffect, useState } from 'react'

import type { GameSetup } from '../../../shared/api/game-setups/records.ts'
import { useBegun } from '../../foundation/backend/backend.ts'
import { useRecordState } from '../../foundation/hooks/hooks.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useGameSetupLatest, useOnboardingInfo } from '../../page-shell/data/onboarding.ts'
import type { NewestSetup } from '../../page-shell/data/onboarding.ts'
import { LoadingState } from '../../widgets/screen/screen.ts'
import { SetupGameWizardProgress } from '../creation/setup-game-wizard-progress.tsx'
import type { SetupDesk } from '../creation/setup-desk.ts'
import { useCreateGameConfiguration } from '../creation/use-create-game-configuration.ts'
import { keptPutAside } from '../plan/put-aside.ts'
import { restoreSetupForm, setupGameDefaultValues } from '../plan/setup-form.ts'
import type { SetupGameFormState, Step } from '../plan/setup-form.ts'
import { SetupGameWizardResult } from '../result/setup-game-wizard-result.tsx'
import { ConfigurationPreviewDialog } from '../summary/configuration-preview-dialog.tsx'
import { GameConfigurationSummary } from '../summary/game-configuration-summary.tsx'
import { SetupSteps } from './setup-steps.tsx'
import { useOfferedPlatforms } from './use-offered-platforms.ts'

interface SetupGameWizardProps {
  namespace: string
  desk: SetupDesk
  onLeave(): void
}

interface Answers {
  newest: NewestSetup
  state: SetupGameFormState
  step: Step
}

/** Starts with empty answers if the newest set-up is finished, or if the member did not want to continue it. */
const answersOf = (setup: GameSetup | null | undefined, putAsideId: string | null): Answers => ({
  newest: { id: setup?.id ?? null },
  ...(setup && setup.state !== 'COMPLETED' && setup.id !== putAsideId
    ? { state: restoreSetupForm(setup), step: setup.state || 'GAME' }
    : { state: setupGameDefaultValues, step: 'GAME' }),
})

/** Plans a game in four steps, and creates it. Continues an unfinished set-up. */
export function SetupGameWizard(props: SetupGameWizardProps) {
  const { refetch } = useGameSetupLatest({ namespace: props.namespace })
  const { userId } = useMember().user
  const [begun, setBegun] = useState<Answers | null>(null)
  // Only once: a later answer must not replace what the member is typing.
  useEffect(() => {
    void Promise.all([refetch(), keptPutAside.load(userId)]).then(([{ data }, putAsideId]) =>
      setBegun(answersOf(data, putAsideId)),
    )
  }, [refetch, userId])
  return begun ? <Wizard {...props} begun={begun} /> : <LoadingState />
}

function Wizard({ namespace, desk, onLeave, begun }: SetupGameWizardProps & { begun: Answers }) {
  const [state, setState] = useRecordState(begun.state)
  const [step, setStep] = useState(begun.step)
  const [isSummaryShown, setIsSummaryShown] = useState(false)
  const [isPreviewShown, setIsPreviewShown] = useState(false)
  // Kept here, because the steps unmount while the summary is shown.
  const newest = useBegun(begun.newest)
  const platforms = useOfferedPlatforms()
  const creation = useCreateGameConfiguration({ desk, namespace, state })
  const { addOnboardingState, refetch } = useOnboardingInfo({ namespace })
  const record = (left: string) =>
    void addOnboardingState({ stateName: `SETUP_GAME_${left}`, isSkipped: false })

  if (creation.created) {
    return (
      <SetupGameWizardResult
        {...creation.created}
        namespace={namespace}
        state={state}
        createdApiKey={creation.createdApiKey}
        platformList={platforms.records}
        onRegenerateApiKey={creation.handleCreateApiKey}
        onLeave={() => {
          void refetch()
          onLeave()
        }}
      />
    )
  }
  if (creation.isLoading || creation.errorMessage) {
    return (
      <SetupGameWizardProgress
        {...creation}
        onCancel={creation.resetState}
        onRetry={creation.onCreateGameConfiguration}
      />
    )
  }
  if (isSummaryShown) {
    return (
      <>
        <GameConfigurationSummary
          state={state}
          onClickBack={() => setIsSummaryShown(false)}
          onClickFinish={() => {
            void creation.onCreateGameConfiguration()
            record('CONFIGURATION_SUMMARY')
          }}
          onClickConfigPreview={() => setIsPreviewShown(true)}
        />
        {isPreviewShown && (
          <ConfigurationPreviewDialog state={state} onClose={() => setIsPreviewShown(false)} />
        )}
      </>
    )
  }
  return (
    <SetupSteps
      namespace={namespace}
      newest={newest}
      state={state}
      setState={setState}
      step={step}
      setStep={setStep}
      platforms={platforms}
      onStepDone={record}
      onFinish={() => setIsSummaryShown(true)}
      onLeave={onLeave}
    />
  )
}
