import { useEffect } from 'react'
import type { ReactNode } from 'react'

import { reportTo } from '../foundation/logging/page-logger.ts'
import { useMember } from '../foundation/state/state.ts'
import { useOnboardingInfo } from '../page-shell/data/onboarding.ts'
import { useRepeatedTries } from '../page-shell/frame/use-repeated-tries.ts'
import { FetchingDataPage, WholeWindow } from '../page-shell/frame/whole-page-states.tsx'
import { OnboardingFailed } from './onboarding-failed.tsx'

type Asked = Pick<ReturnType<typeof useOnboardingInfo>, 'isLoading' | 'error' | 'refetch'>

function WithoutAnswer({ isLoading, error, refetch }: Asked) {
  const failure = useRepeatedTries(isLoading ? null : error, refetch)
  useEffect(() => {
    if (failure) reportTo('[onboarding] / read')(failure)
  }, [failure])
  return <WholeWindow>{failure ? <OnboardingFailed failure={failure} /> : <FetchingDataPage />}</WholeWindow>
}

/** Holds the hub's pages back until it is known which help the member needs with their first steps. */
export function OnboardingGate({ children }: { children: ReactNode }) {
  const asked = useOnboardingInfo({ namespace: useMember().user.namespace })
  return asked.isLoading || asked.error ? <WithoutAnswer {...asked} /> : children
}
