/** Leads new members, and new studios, to their first game. */
import { menus } from '../foundation/vocabulary/hub-routes.ts'
import {
  OnboardingPage,
  SetupNewGameDialog,
  SetUpYourGameButton,
  SetupWizardBanner,
  TakeTourButton,
  TourBubble,
} from '../page-shell/frame/places.ts'
import { fill, lazily } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { SetUpYourGame } from './entries/set-up-your-game.tsx'
import { SetupBanner } from './entries/setup-banner.tsx'
import { FirstSteps } from './first-steps.tsx'
import { TakeTour } from './tour/take-tour.tsx'

export { OnboardingGate } from './onboarding-gate.tsx'

export const onboarding: PageFeature = {
  routes: [
    {
      path: `/:namespace${menus.createGame}`,
      Component: lazily(() => import('./first-game/first-game-page.tsx'), 'FirstGamePage'),
    },
  ],
  parts: [
    fill(OnboardingPage, FirstSteps),
    fill(SetupWizardBanner, SetupBanner),
    fill(
      SetupNewGameDialog,
      lazily(() => import('./entries/setup-new-game-dialog.tsx'), 'SetupNewGame'),
    ),
    fill(SetUpYourGameButton, SetUpYourGame),
    fill(TakeTourButton, TakeTour),
    fill(
      TourBubble,
      lazily(() => import('./tour/onboarding-tour-step.tsx'), 'OnboardingTourStep'),
    ),
  ],
}
