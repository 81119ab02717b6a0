import type { ReactNode } from 'react'
import { expect, test } from 'vitest'

import type { User } from '../../../shared/api/users/records.ts'
import { NIMBREL_ROLES } from '../../foundation/roles/roles.ts'
import { CurrentUser } from '../../foundation/state/state.ts'
import { act, render } from '../../foundation/testing/render.tsx'
import { OnboardingInfo } from '../../foundation/tour/onboarding-info.ts'
import { makeTourAlone } from '../../foundation/tour/tour-alone.ts'
import { ONBOARDING_TOUR_STEPS } from '../../foundation/tour/tour.ts'
import { GameInstallationCard } from './frame.tsx'

test('the tour points at its current card', () => {
  const info = makeTourAlone()
  const inTour = (node: ReactNode) => (
    <OnboardingInfo.Context value={info}>
      <CurrentUser.Context value={{ roles: [NIMBREL_ROLES.ADMIN] } as User}>{node}</CurrentUser.Context>
    </OnboardingInfo.Context>
  )
  const tracks = Object.values(ONBOARDING_TOUR_STEPS).indexOf(ONBOARDING_TOUR_STEPS.INDIVIDUAL_TRACK) + 1
  act(() => info.setTourNumber(tracks - 1))
  render(inTour(<GameInstallationCard isHighlightedTour />))
  expect(info.getHighlightedTourElement()).toBeNull()
  act(() => info.setTourNumber(tracks))
  expect(info.getHighlightedTourElement()?.closest('article')).not.toBeNull()
})
