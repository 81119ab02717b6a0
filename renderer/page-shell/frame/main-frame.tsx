import { Activity, useEffect } from 'react'
import type { ReactNode } from 'react'
import { matchPath, useLocation } from 'react-router'

import { isPowerUser } from '../../foundation/roles/roles.ts'
import { ParentMenuKeys, useAppState, useMember, useMenuState } from '../../foundation/state/state.ts'
import { healthMenuRoutes, menus, openGame } from '../../foundation/vocabulary/hub-routes.ts'
import { useHomeFeatureFlags } from '../data/tenant.ts'
import { SwitchGamePage } from '../game-choice/switch-game-page.tsx'
import { useSwitchGameContext } from '../game-choice/switch-game.ts'
import { MainSidebar } from '../sidebar/main-sidebar.tsx'
import { FullDiskNotice } from './full-disk-notice.tsx'
import { Page, PageContainer, PageContentSection } from './layout.tsx'
import {
  AnnouncementBanners,
  NamespacesNoKelvoConnectSidebar,
  NamespacesSidebar,
  OnboardingPage,
  SetupWizardBanner,
} from './places.ts'
import { TopBar } from './top-bar.tsx'
import { useNoNetwork } from './use-no-network.ts'
import { NoNetworkContent, SignInDownContent } from './whole-page-states.tsx'

/** The rail, the top bar and the sidebar around the current page. */
export function MainFrame({ children }: { children: ReactNode }) {
  const { user, namespace } = useMember()
  const { studio, own } = useHomeFeatureFlags()
  const { isSwitchGameOpen } = useSwitchGameContext()
  const hasNoNetwork = useNoNetwork()
  const { isSignInDown } = useAppState().app
  const isGameList = useLocation().pathname === menus.games
  useMenuOfAddress()

  return (
    <Page>
      <OnboardingPage namespace={namespace} user={user} />
      {!hasNoNetwork && (studio.kelvo_connect ? <NamespacesSidebar /> : <NamespacesNoKelvoConnectSidebar />)}
      <PageContentSection>
        <TopBar isHideAIMenu={!own.kelvo_ai_assistant} />
        <FullDiskNotice />
        <AnnouncementBanners />
        {isPowerUser(user.roles) && !isGameList && <SetupWizardBanner namespace={namespace} user={user} />}
        <PageContainer cover={isSwitchGameOpen && <SwitchGamePage />}>
          {!isGameList && <MainSidebar />}
          {hasNoNetwork ? <NoNetworkContent /> : isSignInDown && <SignInDownContent />}
          {/* Hidden, but not unmounted, so that what the member has typed is still there afterwards. */}
          <Activity mode={hasNoNetwork || isSignInDown ? 'hidden' : 'visible'}>{children}</Activity>
        </PageContainer>
      </PageContentSection>
    </Page>
  )
}

/** Selects the menu, hub or health, that belongs to the current address. */
function useMenuOfAddress() {
  const { pathname } = useLocation()
  const { setMenuState } = useMenuState()
  const area = matchPath(`${openGame}/:area/*`, pathname)?.params.area
  const isHealth = healthMenuRoutes.some((route) => route === area)
  useEffect(() => {
    setMenuState({ activeParentMenuKey: isHealth ? ParentMenuKeys.health : ParentMenuKeys.hub })
  }, [isHealth, pathname, setMenuState])
}
