import { inTurn } from '../../../shared/core/in-turn.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { useFilterTourStep, useMember } from '../../foundation/state/state.ts'
import { useOnboardingTourStep } from '../../foundation/tour/tour.ts'
import { useOnboardingInfo } from '../../page-shell/data/onboarding.ts'
import { waitForEntry } from '../wait-for-entry.ts'

/** The newest entry of the journal counts as the member's progress, so entries must arrive in order. */
const recordInTurn = inTurn()

/** Moves through the tour and records each step in the studio's journal. */
export function useTourCourse() {
  const { namespace } = useMember()
  const { currentTourStep, currentTourNumber, setCurrentTourNumber } = useOnboardingTourStep()
  const { resetDefault } = useFilterTourStep()
  const { isTourRecorded, addTourStep, refetch } = useOnboardingInfo({ namespace })
  const { isBusy, run } = useTask()

  const record = (name: string) => recordInTurn(() => addTourStep(name))

  return {
    goBack: () => setCurrentTourNumber(currentTourNumber - 1),
    goOn() {
      setCurrentTourNumber(currentTourNumber + 1)
      if (isTourRecorded && currentTourStep) void record(currentTourStep)
    },
    isFinishing: isBusy,
    finish: () =>
      run(async () => {
        if (isTourRecorded) await waitForEntry(record('FINISH').then(refetch))
        resetDefault()
        setCurrentTourNumber(0)
      }),
  }
}
