import { useState } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import { describeChange } from '../../foundation/backend/backend.ts'
import type { useBegun } from '../../foundation/backend/backend.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import {
  useOnboardingInfo,
  useReadSetupsAgain,
  useAddGameSetupState,
} from '../../page-shell/data/onboarding.ts'
import type { NewestSetup } from '../../page-shell/data/onboarding.ts'
import { t } from '../../texts/texts.ts'
import { useNotifyOfFailure } from '../entry-failure.ts'
import { generateGameSetupInfo } from '../plan/setup-form.ts'
import type { SetupGameFormState, Step } from '../plan/setup-form.ts'
import { waitForEntry } from '../wait-for-entry.ts'

type Action = 'SaveAndExit' | 'ExitWithoutSaving'

export interface ExitOptions {
  namespace: string
  step: Step
  state: SetupGameFormState
  /** The newest set-up when the wizard opened. */
  newest: ReturnType<typeof useBegun<NewestSetup>>
  onLeave(): void
}

/** Leaves the wizard. If the answers were saved, the member or a colleague can continue with them later. */
export function useExit({ namespace, step, state, newest, onLeave }: ExitOptions) {
  const { addOnboardingState, refetch } = useOnboardingInfo({ namespace })
  const { userId } = useMember().user
  const { mutate } = useAddGameSetupState()
  const readSetupsAgain = useReadSetupsAgain()
  const notify = useNotify()
  const notifyOfFailure = useNotifyOfFailure()
  const [isOpen, setIsOpen] = useState(false)
  const { running, run } = useTask<Action>()

  /** Closes the wizard also if the journal refuses the entry. Then the next start may open the wizard again. */
  async function exit(): Promise<void> {
    const entry = addOnboardingState({ stateName: 'SETUP_GAME_PAUSE', isSkipped: false })
    void entry.then(notifyOfFailure)
    await waitForEntry(entry.finally(refetch))
    onLeave()
  }
  async function saveAndExit(): Promise<void> {
    const bodyParams = generateGameSetupInfo({ status: step, state })
    const saved = await mutate(
      { namespace, bodyParams, begun: newest.begun, userId },
      {
        onError(failure) {
          newest.noteRefusal(failure)
          const unknown = t('gameSetup.createGameConfiguration.updateOnboardingState.unknown')
          notify.warn(describeChange(failure) ?? unknown)
        },
      },
    )
    if (!saved || isLeft(saved)) return
    await readSetupsAgain()
    await exit()
    setIsOpen(false)
  }
  return {
    isOpen,
    open: () => setIsOpen(true),
    dialog: {
      state,
      onClose: () => setIsOpen(false),
      onSaveAndExit: () => run(saveAndExit, 'SaveAndExit'),
      onExitWithoutSaving: () => run(exit, 'ExitWithoutSaving'),
      isSavingAndExit: running === 'SaveAndExit',
      isExitWithoutSaving: running === 'ExitWithoutSaving',
    },
  }
}
