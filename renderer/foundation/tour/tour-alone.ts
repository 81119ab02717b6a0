import { createCrashableProviderProxy } from '../../../shared/core/clean-up.ts'
import type { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { OnboardingInfo } from './onboarding-info.ts'

/** A tour without a studio, for parts of the page that are shown on their own. */
export const makeTourAlone = (): OnboardingInfo =>
  OnboardingInfo.make({
    apiAsyncParam: createCrashableProviderProxy<APIAsyncParam>('APIAsyncParam'),
    namespace: 'northlight',
  })
