import type { GameSetup } from '../../../shared/api/game-setups/records.ts'
import type { OnboardingStateRecord, OnboardingStates } from '../../../shared/api/tenant-manager/records.ts'

/** A member's first steps. Undefined means not read yet, null that the backend has no record. */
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

const supportsTour = (version = ''): boolean =>
  version.localeCompare(FIRST_VERSION_WITH_TOUR, undefined, { numeric: true }) >= 0

/** Older hubs saved an empty set-up whenever somebody started a new one. There is nothing in it to continue. */
export const isSetupUnfinished = (setup: GameSetup | null | undefined): boolean => {
  if (!setup || setup.state === 'COMPLETED') return false
  const { name, target_platforms } = setup.setup.game
  return name !== '' || target_platforms.length > 0
}

/** True from the first entry of a tour until its last one. */
const isInTour = ({ state_name }: OnboardingStateRecord): boolean =>
  state_name !== 'TOUR_FINISH' && !state_name.startsWith('SETUP_GAME_')

/** Only the first tour is recorded. A later one would hide newer entries. */
export const isTourRecorded = (latest: FirstSteps['latest']): boolean =>
  latest === null || (latest !== undefined && isInTour(latest))

/** New members are invited to set up a game, and others as long as the newest set-up is not finished. */
const mayBeInvited = ({ journal, latestSetup }: FirstSteps): boolean =>
  Boolean(journal?.is_onboarding_user) ||
  (Boolean(journal) && latestSetup !== undefined && latestSetup?.state !== 'COMPLETED')

/** Decides which help with the first steps the page shows. */
export function judgeFirstSteps(steps: FirstSteps) {
  const { latest, finishedSetups } = steps
  const step = latest?.state_name
  const hasTour = supportsTour(steps.version)
  // If the hub ends while the wizard is open, the newest entry is one of its steps. That counts as a pause.
  const hasLeftSetup = /^SETUP_GAME_(?!START|FINISHED)/.test(step ?? '')
  // Finished set-ups do not count while a newer one can be continued.
  const hasFinished = finishedSetups?.length !== 0 && !isSetupUnfinished(steps.latestSetup)
  return {
    isNeedShowWelcome: hasTour && latest === null,
    isNeedShowTour: hasTour && Boolean(latest && isInTour(latest)),
    isNeedSetupGameWizard: step === 'SETUP_GAME_START' && latest?.is_skipped === false,
    isNeedShowSetupGameBanner:
      hasTour && (step === 'TOUR_FINISH' || hasLeftSetup) && !hasFinished && mayBeInvited(steps),
  }
}
