import { useEffect } from 'react'
import type { ReactNode } from 'react'

import { useMember } from '../foundation/state/state.ts'
import { useOnboardingInfo } from '../page-shell/data/onboarding.ts'
import { FetchingDataPage, WholeWindow } from '../page-shell/frame/whole-page-states.tsx'
import { OnboardingFailed } from './onboarding-failed.tsx'

/** Holds the hub's pages back until it is known which help the member needs with their first steps. */
export function OnboardingGate({ children }: { children: ReactNode }) {
  const { isLoading, error } = useOnboardingInfo({ namespace: useMember().user.namespace })
  useEffect(() => {
    if (error) console.error(error)
  }, [error])

  if (!isLoading && !error) return children
  return (
    <WholeWindow>
      {isLoading || !error ? <FetchingDataPage /> : <OnboardingFailed failure={error} />}
    </WholeWindow>
  )
}
