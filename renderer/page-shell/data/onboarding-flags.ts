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

/** Older hubs saved an empty set-up whenever somebody started a new one. There is nothing in it to continue. */
export const isSetupUnfinished = (setup: GameSetup | null | undefined): boolean => {
  if (!setup || setup.state === 'COMPLETED') return false
  const { name, target_platforms } = setup.setup.game
  return name !== '' || target_platforms.length > 0
}

/** From the first word of a tour until the one of its end. */
const isInTour = ({ state_name }: OnboardingStateRecord): boolean =>
  state_name !== 'TOUR_FINISH' && !state_name.startsWith('SETUP_GAME_')

/** A tour that is taken again later must not write over what has been recorded since the first one. */
export const isTourRecorded = (latest: FirstSteps['latest']): boolean =>
  latest === null || (latest !== undefined && isInTour(latest))

/** Whoever has just begun is invited to set up a game, and everybody else as long as no set-up was finished. */
const mayBeInvited = ({ journal, latestSetup }: FirstSteps): boolean =>
  Boolean(journal?.is_onboarding_user) ||
  (Boolean(journal) && latestSetup !== undefined && latestSetup?.state !== 'COMPLETED')

/** Which help with the first steps the page shows. */
export function judgeFirstSteps(steps: FirstSteps) {
  const { latest, finishedSetups } = steps
  const step = latest?.state_name
  const hasTour = isRecent(steps.version)
  // A hub that has ended in the middle of the wizard leaves one of its steps behind, which is a pause, too.
  const hasLeftSetup = /^SETUP_GAME_(?!START|FINISHED)/.test(step ?? '')
  // Finished ones say nothing while a newer one waits to be gone on with.
  const hasFinished = finishedSetups?.length !== 0 && !isSetupUnfinished(steps.latestSetup)
  return {
    isNeedShowWelcome: hasTour && latest === null,
    isNeedShowTour: hasTour && Boolean(latest && isInTour(latest)),
    isNeedSetupGameWizard: step === 'SETUP_GAME_START' && latest?.is_skipped === false,
    isNeedShowSetupGameBanner:
      hasTour && (step === 'TOUR_FINISH' || hasLeftSetup) && !hasFinished && mayBeInvited(steps),
  }
}
