import { createStore, Provider } from 'jotai'
import type { ReactNode } from 'react'
import { expect, test } from 'vitest'

import type { User } from '../../../shared/api/users/records.ts'
import { NIMBREL_ROLES } from '../roles/roles.ts'
import { CurrentUser, useFilterTourStep } from '../state/state.ts'
import { act, renderHook } from '../testing/render.tsx'
import { OnboardingInfo } from './onboarding-info.ts'
import { makeTourAlone } from './tour-alone.ts'
import { useOnboardingTourStep } from './tour.ts'

const { ADMIN, QA, USER, GUEST } = NIMBREL_ROLES
const all = { removedChannel: true, removeTrackContainer: true, removedTrack: true }
const none = { removedChannel: false, removeTrackContainer: false, removedTrack: false }

function startTour(role: string, filter = none) {
  const info = makeTourAlone()
  const store = createStore()
  const wrap = (node: ReactNode) => (
    <Provider store={store}>
      <OnboardingInfo.Context value={info}>
        <CurrentUser.Context value={{ roles: [role] } as User}>{node}</CurrentUser.Context>
      </OnboardingInfo.Context>
    </Provider>
  )
  const hook = renderHook(() => ({ tour: useOnboardingTourStep(), filter: useFilterTourStep() }), null, wrap)
  act(() => hook.result.current.filter.updateFilterTourStep(filter))
  return () => hook.result.current.tour
}

test.each([
  ['an administrator', ADMIN, none, 12, 'ACCESS'],
  ['a plain user', USER, none, 10, 'MY_BUILDS'],
  ['a tester without a subscribed channel', QA, all, 8, 'HELP_MENU'],
  ['a tester whose channel has no track', QA, { ...none, removedTrack: true }, 10, 'MY_BUILDS'],
  ['a guest', GUEST, none, 0, undefined],
])('%s gets a tour that fits their role', (_, role, filter, total, eighthStep) => {
  const tour = startTour(role, filter)
  expect([tour().totalTourStep, tour().currentTourStep]).toEqual([total, undefined])
  act(() => tour().setCurrentTourNumber(8))
  expect(tour().currentTourStep).toBe(eighthStep)
})

test("a step's number counts all steps, including those that the member does not see", () => {
  const { getTourNumber } = startTour(USER)()
  expect([getTourNumber('HELP_MENU', true), getTourNumber('HELP_MENU', false)]).toEqual([12, 11])
  expect([getTourNumber('ELSEWHERE', true), getTourNumber('ELSEWHERE', false)]).toEqual([0, -1])
})
