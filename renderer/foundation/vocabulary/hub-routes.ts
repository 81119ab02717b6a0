/** The hub's own addresses. Screens build every link from these tables and never write a path out. */
import { Enum } from '../../../shared/core/enum.ts'
import type { NameOf } from '../../../shared/core/enum.ts'

export const menus = {
  games: '/games',
  runGamePage: '/runGamePage',
  /** Callers put it after a namespace and a slash of their own: route and links both hold two slashes there. */
  chooseLastOpenNamespaceGame: '/chooseLastOpenNamespaceGame',
  createGame: '/createGame',
  emptyNamespace: '/empty-namespace',
  ai: '/ai',
} as const

/** The areas of a game. */
export const gameMenus = Enum(
  'versions',
  'devices',
  'channels',
  'myBuilds',
  'access',
  'crash',
  'crashreporter',
  'user-insights',
  'troubled-users',
  'dashboard',
  'issues',
  'version',
  'playtest',
  'settings',
  'hitches',
  'sessions',
)
export type GameMenu = NameOf<typeof gameMenus>

export const buildVersionMenus = Enum('build')
export const channelMenus = Enum(
  'distribution',
  'discover',
  'playtest',
  'playtestArchived',
  'distributionArchived',
)
export const crashMenus = Enum('issue', 'event')

export const gameRouteParameter = Enum('gameId', 'channelId')
export const buildVersionRouteParameter = Enum('versionId', 'buildId', 'gameId')

const areaPath = <Menu extends GameMenu>(menu: Menu) => `${menus.games}/:gameId/${menu}` as const

export const gamePath = {
  channels: areaPath('channels'),
  devices: areaPath('devices'),
  versions: areaPath('versions'),
  myBuilds: areaPath('myBuilds'),
  access: areaPath('access'),
  crash: areaPath('crash'),
  hitches: areaPath('hitches'),
  sessions: areaPath('sessions'),
} as const

export const gameChannelPath = {
  discover: `${gamePath.channels}/discover`,
  distribution: `${gamePath.channels}/distribution/:channelId`,
  playtest: `${gamePath.channels}/playtest/:channelId`,
  playtestArchived: `${gamePath.channels}/playtestArchived/:channelId`,
  distributionArchived: `${gamePath.channels}/distributionArchived/:channelId`,
} as const

export const buildVersionPath = { buildDetail: `${gamePath.versions}/:versionId/build/:buildId` } as const

export const ConsoleManagerPath = {
  /** The suffix brings its own slash. */
  prefixed: <Suffix extends string>(suffix: Suffix) => `${gamePath.devices}${suffix}` as const,
}

/** The areas under the hub's menu; all others belong to the health menu. */
export const hubMenuRoutes: readonly GameMenu[] = ['channels', 'devices', 'versions', 'myBuilds', 'access']
export const healthMenuRoutes: readonly GameMenu[] = [
  'crash',
  'dashboard',
  'issues',
  'version',
  'playtest',
  'settings',
  'hitches',
  'sessions',
]
