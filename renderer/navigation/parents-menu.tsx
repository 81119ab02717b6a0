import clsx from 'clsx'
import type { ReactNode } from 'react'
import { generatePath, useNavigate } from 'react-router'

import { isUserRoleAllowed, NIMBREL_ROLES } from '../foundation/roles/roles.ts'
import { ParentMenuKeys, useMember, useMenuState } from '../foundation/state/state.ts'
import { gamePath } from '../foundation/vocabulary/hub-routes.ts'
import { namespaceMenus } from '../foundation/vocabulary/web-console-routes.ts'
import { AccountIcon, ExternalLinkIcon, GearIcon, HealthIcon, HubIcon } from '../icons/core/core-icons.ts'
import { t } from '../texts/texts.ts'
import styles from './parents-menu.module.css'
import { RailRule } from './rail.tsx'
import { useOpenWebConsole } from './web-console.ts'

const { ADMIN, DEVELOPER, USER, QA } = NIMBREL_ROLES
const { hub, health, accounts, settings } = ParentMenuKeys

interface ParentMenu {
  key: keyof typeof ParentMenuKeys
  label: string
  icon: ReactNode
  roles: readonly string[]
  /** A page of the open game. */
  path?: string
  /** A page of the web console, if there is no `path`. */
  consolePage?: string
}

const listMenus = (): ParentMenu[] => [
  {
    key: hub,
    label: t('sidebarParent.label.hub'),
    icon: <HubIcon size={20} isUseDefaultColor={false} />,
    path: gamePath.channels,
    roles: [ADMIN, DEVELOPER, USER, QA],
  },
  {
    key: health,
    label: t('sidebarParent.label.health'),
    icon: <HealthIcon size={20} isUseDefaultColor={false} />,
    path: gamePath.crash,
    roles: [ADMIN, DEVELOPER],
  },
  {
    key: accounts,
    label: t('sidebarParent.label.account'),
    icon: <AccountIcon size={20} isUseDefaultColor={false} />,
    consolePage: namespaceMenus.accessManagement,
    roles: [ADMIN],
  },
  {
    key: settings,
    label: t('sidebarParent.label.settings'),
    icon: <GearIcon size={20} isUseDefaultColor={false} />,
    consolePage: namespaceMenus.usagestats,
    roles: [ADMIN],
  },
]

function useMenus(): ParentMenu[] {
  const { roles } = useMember().user
  return listMenus().filter((menu) => isUserRoleAllowed(roles, menu.roles))
}

/** The pages of the game and of the studio that the member's roles allow. */
export const ParentsMenu = ({ gameId }: { gameId: string }) => <Entries gameId={gameId} menus={useMenus()} />

/**
 * Only the pages of the game, for a rail where the studio has a menu of its own. Empty if the current page is the only
 * one.
 */
export function GamePagesMenu({ gameId }: { gameId: string }) {
  const { activeParentMenuKey } = useMenuState().menuState
  const menus = useMenus().filter(({ path }) => path !== undefined)
  if (menus.every(({ key }) => key === activeParentMenuKey)) return null
  return (
    <>
      <Entries gameId={gameId} menus={menus} />
      <RailRule />
    </>
  )
}

function Entries({ gameId, menus }: { gameId: string; menus: readonly ParentMenu[] }) {
  const { menuState, setMenuState } = useMenuState()
  const { activeParentMenuKey } = menuState
  const openWebConsole = useOpenWebConsole()
  const navigate = useNavigate()

  function open({ key, path, consolePage }: ParentMenu) {
    if (!path) return openWebConsole(`namespace/${consolePage}`)
    // Marks the entry at once, since its page may take a moment to load.
    setMenuState({ activeParentMenuKey: key })
    void navigate(generatePath(path, { gameId }))
  }
  return menus.map((menu) => (
    <button
      key={menu.key}
      type="button"
      aria-current={menu.key === activeParentMenuKey}
      className={clsx(styles.menu, menu.key === activeParentMenuKey && styles.active)}
      onClick={() => open(menu)}
    >
      <span className={styles.icon}>
        {menu.icon}
        {menu.consolePage && <ExternalLinkIcon size={12} className={styles.external} />}
      </span>
      {menu.label}
    </button>
  ))
}
