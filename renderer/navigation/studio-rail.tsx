import { useEffect, useEffectEvent } from 'react'

import { isAdminUser } from '../foundation/roles/roles.ts'
import { useMember } from '../foundation/state/state.ts'
import { mainMenus } from '../foundation/vocabulary/web-console-routes.ts'
import { PlusIcon } from '../icons/core/core-icons.ts'
import { GUEST_NAMESPACE, useNamespacesSidebar } from '../page-shell/data/namespaces-sidebar.ts'
import { useSelectedGame, useSwitchNamespace } from '../page-shell/game-choice/game-choice.ts'
import { InitialAvatar, ThreeDotsLoading } from '../widgets/screen/screen.ts'
import { GamePagesMenu } from './parents-menu.tsx'
import { Rail, RailButton, RailRule } from './rail.tsx'
import styles from './rail.module.css'
import { StudioButton } from './studio-button.tsx'
import { StudioMenu } from './studio-menu.tsx'
import { useOpenWebConsole } from './web-console.ts'

/** The rail with the member's own studio and, below it, the others in which they work. */
export function StudioRail() {
  const { user, namespace } = useMember()
  const home = user.namespace
  const studios = useNamespacesSidebar({ homeNamespace: home })
  const { namespacesSidebar: shown = [], homeAndPinnedNamespacesGames: firstGames } = studios
  const { game } = useSelectedGame()
  const switchNamespace = useSwitchNamespace()
  async function enter(studio: string) {
    await switchNamespace(studio)
    // Without a game in the home studio, the page is still in its first steps there. Reload to drop all of that state.
    if (!firstGames?.has(home)) window.location.reload()
  }
  useStartOfGuest(namespace === GUEST_NAMESPACE ? shown[0] : undefined, enter)

  return (
    <Rail foot={game && <GamePagesMenu gameId={game.id} />}>
      {home !== GUEST_NAMESPACE && (
        <>
          {namespace === home && isAdminUser(user.roles) ? (
            <StudioMenu namespace={home} />
          ) : (
            <StudioButton namespace={home} isActive={namespace === home} onClick={() => void enter(home)} />
          )}
          <RailRule />
        </>
      )}
      {studios.isLoading && <ThreeDotsLoading loadingSize="sm" />}
      <div className={styles.studios}>
        {shown.map((studio) => (
          <StudioButton
            key={studio}
            namespace={studio}
            isActive={namespace === studio}
            isDisabled={!firstGames?.has(studio)}
            onClick={() => void enter(studio)}
          />
        ))}
        {shown.length > 0 && <RailRule />}
        <JoinStudio isInvited={studios.namespaceInvitationList?.some(({ status }) => status === 'PENDING')} />
      </div>
    </Rail>
  )
}

/** Members without a studio of their own go straight to the first one that has accepted them. */
function useStartOfGuest(studio: string | undefined, enter: (studio: string) => unknown) {
  const start = useEffectEvent(enter)
  useEffect(() => {
    if (studio) start(studio)
  }, [studio])
}

function JoinStudio({ isInvited }: { isInvited: boolean | undefined }) {
  const openWebConsole = useOpenWebConsole()
  return (
    <RailButton
      name="Join a namespace"
      isRedPip={isInvited}
      onClick={() => openWebConsole(mainMenus.myNamespaces)}
    >
      <InitialAvatar isCircle={false} avatar={<PlusIcon size={16} />} className={styles.hollow} />
    </RailButton>
  )
}
