/** What the two sidebars of a game list. Labels are looked up and icons made each time a list is built. */
import type { ReactNode } from 'react'

import {
  ChangelistIcon,
  CrashIcon,
  DashboardIcon,
  DriveIcon,
  FeatureIcon,
  GamePadIcon,
  IconTypes,
  LineChartOutlinedIcon,
  ListIcon,
  LockAccessIcon,
  MonitorOutlineIcon,
  PlaytestSidebarIcon,
  SettingSidebarIcon,
  WarningSidebarIcon,
} from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { CLICK_DATA_EVENTS } from './click-data.ts'
import { menus } from './hub-routes.ts'
import type { GameMenu } from './hub-routes.ts'

export interface HubMenuEntry {
  name: GameMenu
  route: string
  label: string
  clickData: string
  icon: ReactNode
}

export interface HealthMenuEntry {
  name: GameMenu
  route: string
  label: string
  icon: ReactNode
  /** The route leads to the web console, under the backend's address, and has no slash in front. */
  isExternal: boolean
}

export interface HealthMenuGroup {
  label: string
  childs: HealthMenuEntry[]
}

const { stroke } = IconTypes

function hubMainMenuList(gameId: string): HubMenuEntry[] {
  const routeTo = (name: GameMenu) => `${menus.games}/${gameId}/${name}`
  return [
    {
      name: 'channels',
      route: `${routeTo('channels')}/discover`,
      label: t('mainMenu.label.discover', { defaultValue: 'Discover' }),
      clickData: CLICK_DATA_EVENTS.CHANNELS_DISCOVER,
      icon: <FeatureIcon size={24} />,
    },
    {
      name: 'access',
      route: routeTo('access'),
      label: t('topbar.label.access', { defaultValue: 'Access' }),
      clickData: CLICK_DATA_EVENTS.ACCESS_MENU,
      icon: <LockAccessIcon size={24} />,
    },
    {
      name: 'versions',
      route: routeTo('versions'),
      label: t('mainMenu.label.versions', { defaultValue: 'Versions' }),
      clickData: CLICK_DATA_EVENTS.VERSIONS_VERSION_LIST,
      icon: <ListIcon size={24} />,
    },
    {
      name: 'myBuilds',
      route: routeTo('myBuilds'),
      label: t('mainMenu.label.myBuilds', { defaultValue: 'My builds' }),
      clickData: CLICK_DATA_EVENTS.MY_BUILDS_MENU,
      icon: <DriveIcon size={24} />,
    },
    {
      name: 'devices',
      route: routeTo('devices'),
      label: t('mainMenu.label.devices', { defaultValue: 'Devices' }),
      clickData: CLICK_DATA_EVENTS.DEVICES_MENU,
      icon: <GamePadIcon size={24} />,
    },
  ]
}

function healthMainmenuList(gameId: string): HealthMenuGroup[] {
  const inHub = (name: GameMenu, label: string, icon: ReactNode): HealthMenuEntry => {
    return { name, label, icon, route: `${menus.games}/${gameId}/${name}`, isExternal: false }
  }
  const inWebConsole = (name: GameMenu, label: string, icon: ReactNode): HealthMenuEntry => {
    return { name, label, icon, route: `admin${menus.games}/${gameId}/${name}`, isExternal: true }
  }
  return [
    {
      label: t('mainMenu.label.debugging', { defaultValue: 'DEBUGGING' }),
      childs: [
        inWebConsole(
          'dashboard',
          t('mainMenu.label.dashboard', { defaultValue: 'Dashboard' }),
          <DashboardIcon type={stroke} />,
        ),
        inHub('crash', t('mainMenu.label.crashes', { defaultValue: 'Crashes' }), <CrashIcon type={stroke} />),
        inHub('hitches', t('mainMenu.label.hitches', { defaultValue: 'Hitches' }), <LineChartOutlinedIcon />),
        inHub('sessions', t('mainMenu.label.sessions', { defaultValue: 'Sessions' }), <MonitorOutlineIcon />),
        inWebConsole(
          'issues',
          t('mainMenu.label.issues', { defaultValue: 'Issues' }),
          <WarningSidebarIcon type={stroke} />,
        ),
      ],
    },
    {
      label: t('mainMenu.label.explore', { defaultValue: 'EXPLORE' }),
      childs: [
        inWebConsole(
          'version',
          t('mainMenu.label.versions', { defaultValue: 'Versions' }),
          <ChangelistIcon type={stroke} />,
        ),
        inWebConsole(
          'playtest',
          t('mainMenu.label.playtests', { defaultValue: 'Playtests' }),
          <PlaytestSidebarIcon type={stroke} />,
        ),
      ],
    },
    {
      label: t('mainMenu.label.config', { defaultValue: 'CONFIG' }),
      childs: [
        inWebConsole(
          'settings',
          t('mainMenu.label.settings', { defaultValue: 'Game Settings' }),
          <SettingSidebarIcon type={stroke} />,
        ),
      ],
    },
  ]
}

export const DESKTOP_CONFIG = { hubMainMenuList, healthMainmenuList }
