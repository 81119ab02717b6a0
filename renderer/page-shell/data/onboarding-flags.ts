import type { GameSetup } from '../../../shared/api/game-setups/records.ts'
import type { OnboardingStateRecord, OnboardingStates } from '../../../shared/api/tenant-manager/records.ts'

/** What is known of a member's first steps; undefined until it is, null where the backend has nothing. */
interface FirstSteps {
  journal: OnboardingStates | null | undefined
  /** The newest entry of the journal. */
  latest: OnboardingStateRecord | null | undefined
  /** Of the studio, such as "2025.3.0". */
  version: string | undefined
  latestSetup: GameSetup | null | undefined
  finishedSetups: readonly GameSetup[] | null | undefined
}

/** Older studios know neither the welcome nor the tour. */
const FIRST_VERSION_WITH_TOUR = '2025.3.0'

const isRecent = (version = ''): boolean =>
  version.localeCompare(FIRST_VERSION_WITH_TOUR, undefined, { numeric: true }) >= 0

/** Whoever has just begun is invited to set up a game, and everybody else as long as no set-up was finished. */
const mayBeInvited = ({ journal, latestSetup }: FirstSteps): boolean =>
  Boolean(journal?.is_onboarding_user) ||
  (Boolean(journal) && latestSetup !== undefined && latestSetup?.state !== 'COMPLETED')

/** Which help with the first steps the page shows. */
export function judgeFirstSteps(steps: FirstSteps) {
  const { latest, finishedSetups } = steps
  const step = latest?.state_name
  const hasTour = isRecent(steps.version)
  const isTourOver = step === 'TOUR_FINISH' || step === 'SETUP_GAME_PAUSE'
  return {
    isNeedShowWelcome: hasTour && latest === null,
    isNeedShowTour:
      hasTour && step !== undefined && step !== 'TOUR_FINISH' && !step.startsWith('SETUP_GAME_'),
    isNeedSetupGameWizard: step === 'SETUP_GAME_START' && latest?.is_skipped === false,
    isNeedShowSetupGameBanner: hasTour && isTourOver && finishedSetups?.length === 0 && mayBeInvited(steps),
  }
}
