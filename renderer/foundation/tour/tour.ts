/** The tour shows new members the hub's main screens, one highlighted element at a time. */
import { OnboardingInfo } from './onboarding-info.ts'
import { isMacOs } from '../helpers/helpers.ts'
import { isAdminUser, isDeveloperUser, isQAUser, isUser } from '../roles/roles.ts'
import { CurrentUser, useFilterTourStep } from '../state/state.ts'
import { ONBOARDING_TOUR_STEPS } from './steps.ts'
import type { TourStepName } from './steps.ts'

export { ONBOARDING_TOUR_STEPS } from './steps.ts'
export type { TourStepName } from './steps.ts'

const allSteps = Object.values(ONBOARDING_TOUR_STEPS)

type Filter = ReturnType<typeof useFilterTourStep>['filterTourStep']

/** On macOS there are no devkit tools, and therefore no devices page. */
const stepsWithoutPage = (): TourStepName[] => (isMacOs() ? ['DEVICES'] : [])

/** The steps that the member's roles hide. Null for members without a tour. */
function getStepsWithoutAccess(roles: readonly string[]): TourStepName[] | null {
  if (isAdminUser(roles)) return []
  if (isQAUser(roles) || isDeveloperUser(roles)) return ['ACCESS']
  return isUser(roles) ? ['ACCESS', 'VERSION'] : null
}

function listSteps(roles: readonly string[], filter: Filter): TourStepName[] {
  const withoutAccess = getStepsWithoutAccess(roles)
  if (!withoutAccess) return []
  const hidden = new Set([...withoutAccess, ...stepsWithoutPage()])
  if (filter.removedChannel) hidden.add('SUBSCRIBED_CHANNELS')
  if (filter.removeTrackContainer) hidden.add('TRACKS')
  if (filter.removedTrack) hidden.add('INDIVIDUAL_TRACK')
  return allSteps.filter((step) => !hidden.has(step))
}

/** The step's position among all twelve steps, including those that the member does not see. */
const getTourNumber = (step: string, isCountedFromOne: boolean): number =>
  allSteps.findIndex((other) => other === step) + (isCountedFromOne ? 1 : 0)

/** The current step of the tour, with functions to change it and to highlight its element. */
export function useOnboardingTourStep() {
  const info = OnboardingInfo.useAsBorrow()
  const roles = CurrentUser.useBorrowFromContext()?.roles ?? []
  const steps = listSteps(roles, useFilterTourStep().filterTourStep)
  const currentTourNumber = info.getCurrentTourNumber()
  return {
    currentTourStep: steps[currentTourNumber - 1],
    currentTourNumber,
    totalTourStep: steps.length,
    highlightedTourElement: info.getHighlightedTourElement(),
    setCurrentTourNumber: info.setTourNumber,
    highlightTourElement: info.highlightTourElement,
    getTourNumber,
  }
}
