/** The entries of the health menu in the sidebar. Each call creates them again. */
import type { ReactNode } from 'react'

import {
  ChangelistIcon,
  CrashIcon,
  DashboardIcon,
  IconTypes,
  LineChartOutlinedIcon,
  MonitorOutlineIcon,
  PlaytestSidebarIcon,
  SettingIcon,
  WarningSidebarIcon,
} from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { menus } from '../../foundation/vocabulary/hub-routes.ts'
import type { GameMenu } from '../../foundation/vocabulary/hub-routes.ts'

export interface HealthMenuEntry {
  name: GameMenu
  route: string
  label: string
  icon: ReactNode
  /** True for pages of the web console. Their route has no leading slash and is appended to the backend's address. */
  isExternal: boolean
}

export interface HealthMenuGroup {
  label: string
  childs: HealthMenuEntry[]
}

const { stroke } = IconTypes

function healthMainmenuList(gameId: string): HealthMenuGroup[] {
  const inHub = (name: GameMenu, label: string, icon: ReactNode): HealthMenuEntry => {
    return { name, label, icon, route: `${menus.games}/${gameId}/${name}`, isExternal: false }
  }
  const inWebConsole = (name: GameMenu, label: string, icon: ReactNode): HealthMenuEntry => {
    return { name, label, icon, route: `admin${menus.games}/${gameId}/${name}`, isExternal: true }
  }
  return [
    {
      label: t('mainMenu.label.debugging'),
      childs: [
        inWebConsole('dashboard', t('mainMenu.label.dashboard'), <DashboardIcon type={stroke} size={16} />),
        inHub('crash', t('mainMenu.label.crashes'), <CrashIcon type={stroke} size={16} />),
        inHub('hitches', t('mainMenu.label.hitches'), <LineChartOutlinedIcon size={16} />),
        inHub('sessions', t('mainMenu.label.sessions'), <MonitorOutlineIcon size={16} />),
        inWebConsole('issues', t('mainMenu.label.issues'), <WarningSidebarIcon type={stroke} size={16} />),
      ],
    },
    {
      label: t('mainMenu.label.explore'),
      childs: [
        inWebConsole('version', t('mainMenu.label.versions'), <ChangelistIcon type={stroke} size={16} />),
        inWebConsole(
          'playtest',
          t('mainMenu.label.playtests'),
          <PlaytestSidebarIcon type={stroke} size={16} />,
        ),
      ],
    },
    {
      label: t('mainMenu.label.config'),
      childs: [inWebConsole('settings', t('mainMenu.label.settings'), <SettingIcon size={16} />)],
    },
  ]
}

export const DESKTOP_CONFIG = { healthMainmenuList }
