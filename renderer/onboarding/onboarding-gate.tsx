import { useEffect, useState } from 'react'
import type { ReactNode } from 'react'

import { reportTo } from '../foundation/logging/page-logger.ts'
import { useMember } from '../foundation/state/state.ts'
import { useOnboardingInfo } from '../page-shell/data/onboarding.ts'
import { useHomeFeatureFlags } from '../page-shell/data/tenant.ts'
import { FullDiskNotice } from '../page-shell/frame/full-disk-notice.tsx'
import { Page, PageContent, PageContentSection } from '../page-shell/frame/layout.tsx'
import { TopBar } from '../page-shell/frame/top-bar.tsx'
import { useRepeatedTries } from '../page-shell/frame/use-repeated-tries.ts'
import { FetchingDataPage, WholeWindow } from '../page-shell/frame/whole-page-states.tsx'
import { lazily, WhenLoaded } from '../page-shell/page-feature.tsx'
import { useSetupDesk } from './creation/use-setup-desk.ts'
import { OnboardingFailed } from './onboarding-failed.tsx'

const SetupGameWizard = lazily(() => import('./wizard/setup-game-wizard.tsx'), 'SetupGameWizard')

type FirstSteps = ReturnType<typeof useOnboardingInfo>

function WithoutAnswer({ isLoading, error, refetch }: Pick<FirstSteps, 'isLoading' | 'error' | 'refetch'>) {
  const failure = useRepeatedTries(isLoading ? null : error, refetch)
  useEffect(() => {
    if (failure) reportTo('[onboarding] / read')(failure)
  }, [failure])
  return <WholeWindow>{failure ? <OnboardingFailed failure={failure} /> : <FetchingDataPage />}</WholeWindow>
}

/**
 * The wizard opens when the journal contains a new start of the set-up, and stays open while it records its own steps.
 */
function useWizard({ isNeedSetupGameWizard, latestStepTime }: FirstSteps) {
  const begunAt = isNeedSetupGameWizard ? latestStepTime : null
  const [wizard, setWizard] = useState<{ begunAt: string | null; isOpen: boolean }>({
    begunAt: null,
    isOpen: false,
  })
  if (begunAt !== wizard.begunAt) setWizard({ begunAt, isOpen: wizard.isOpen || begunAt !== null })
  return { isOpen: wizard.isOpen, leave: () => setWizard({ ...wizard, isOpen: false }) }
}

/**
 * Shows the hub's pages once it is known which help the member needs with their first steps. The game set-up wizard
 * takes the place of all pages.
 */
export function OnboardingGate({ children }: { children: ReactNode }) {
  const { user, namespace } = useMember()
  const firstSteps = useOnboardingInfo({ namespace: user.namespace })
  const { own } = useHomeFeatureFlags()
  const { desk, isTidy } = useSetupDesk()
  const wizard = useWizard(firstSteps)
  const { isLoading, error, refetch } = firstSteps

  // The wizard makes the game in the member's home studio, so it only shows there.
  if (isTidy && wizard.isOpen && namespace === user.namespace) {
    return (
      <Page>
        <PageContentSection>
          <TopBar hideNavbar isHideHelpMenu isHideNotificationBar isHideAIMenu={!own.kelvo_ai_assistant} />
          <FullDiskNotice />
          <PageContent>
            <WhenLoaded>
              <SetupGameWizard namespace={namespace} desk={desk} onLeave={wizard.leave} />
            </WhenLoaded>
          </PageContent>
        </PageContentSection>
      </Page>
    )
  }
  const isWaiting = isLoading || !isTidy
  return isWaiting || error ? (
    <WithoutAnswer isLoading={isWaiting} error={error} refetch={refetch} />
  ) : (
    children
  )
}
