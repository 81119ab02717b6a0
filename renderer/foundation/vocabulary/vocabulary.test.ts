import { expect, test } from 'vitest'

import { CLICK_DATA_EVENTS, CLICK_DATA_EVENTS_WEB } from './click-data.ts'
import {
  CHANGE_PASSWORD_ERROR_CODES,
  colorVariables,
  queryKeys,
  TableHeadIds,
  transformPlatformName,
} from './constants.ts'
import { buildVersionPath, ConsoleManagerPath, gameChannelPath, gameMenus } from './hub-routes.ts'
import { DESKTOP_CONFIG } from './menu-config.tsx'

test.each([
  ['the hub', CLICK_DATA_EVENTS, 142],
  ['the web console', CLICK_DATA_EVENTS_WEB, 139],
])('the click ids of %s are whole, well-formed and unlike each other', (_, table, count) => {
  const ids = Object.values(table)
  expect([ids.length, new Set(ids).size]).toEqual([count, count])
  expect(ids.filter((id) => !/^[a-z0-9]+(_[a-z0-9]+)*(\/[a-z0-9]+(_[a-z0-9]+)*)*$/.test(id))).toEqual([])
})

test('both click tables name the crash pages alike, and nothing else', () => {
  const web: Record<string, string> = CLICK_DATA_EVENTS_WEB
  const shared = Object.entries(CLICK_DATA_EVENTS).filter(([key, id]) => web[key] === id)
  expect(shared).toHaveLength(29)
  expect(shared.every(([, id]) => id.startsWith('game/crashes'))).toBe(true)
})

test.each([
  [
    CLICK_DATA_EVENTS.CHANNELS_DISTRIBUTION_TRACK_MENU_RENAME_TRACK,
    'channels/distribution/track_three_dots/track_menu/rename_track',
  ],
  [CLICK_DATA_EVENTS.GAME_MENU, 'game'],
  [CLICK_DATA_EVENTS_WEB.ERROR_404, 'error_404'],
  [CLICK_DATA_EVENTS_WEB.GAME_CRASH_DETAIL_HARDWARE_INFO, 'game/crashes/crash_detail/hardware_information'],
])('the id %s does not follow from its key', (id, expected) => expect(id).toBe(expected))

test('the constant tables are whole', () => {
  const heads = Object.values(TableHeadIds)
  expect([heads.length, new Set(heads.map((id) => id.split('_')[0])).size]).toEqual([153, 26])
  expect(TableHeadIds.gameVersionPaageTable_lastCrash).toBe('gameVersionPaageTable_lastCrash')
  expect(Object.keys(queryKeys)).toHaveLength(35)
  expect(Object.keys(colorVariables)).toHaveLength(51)
  expect(Object.values(colorVariables).filter((color) => color.includes(' '))).toHaveLength(2)
  expect(CHANGE_PASSWORD_ERROR_CODES[CHANGE_PASSWORD_ERROR_CODES.PASSWORD_IS_PWNED]).toBe('PASSWORD_IS_PWNED')
})

test.each([
  ['linux-server', 'Linux (Server)'],
  ['PS5', 'PS5'],
  ['xboxone', 'xboxone'],
  ['', ''],
])('the platform %j is shown as %j', (platform, name) => expect(transformPlatformName(platform)).toBe(name))

test('patterns are joined from their parts', () => {
  expect(gameChannelPath.playtestArchived).toBe('/games/:gameId/channels/playtestArchived/:channelId')
  expect(buildVersionPath.buildDetail).toBe('/games/:gameId/versions/:versionId/build/:buildId')
  expect(ConsoleManagerPath.prefixed('/xboxManager')).toBe('/games/:gameId/devices/xboxManager')
  expect(gameMenus['user-insights']).toBe('user-insights')
})

test('the hub menu leads to the pages of its game', () => {
  expect(DESKTOP_CONFIG.hubMainMenuList('g1').map(({ route, label }) => [route, label])).toEqual([
    ['/games/g1/channels/discover', 'Discover'],
    ['/games/g1/access', 'Access'],
    ['/games/g1/versions', 'Versions'],
    ['/games/g1/myBuilds', 'My builds'],
    ['/games/g1/devices', 'Devices'],
  ])
})

test('entries of the web console have no leading slash', () => {
  const entries = DESKTOP_CONFIG.healthMainmenuList('g1').flatMap(({ childs }) => childs)
  const routes = entries.map(({ route }) => route)
  expect(routes.filter((route) => route.startsWith('/'))).toEqual([
    '/games/g1/crash',
    '/games/g1/hitches',
    '/games/g1/sessions',
  ])
  expect(routes[0]).toBe('admin/games/g1/dashboard')
  expect(entries.filter(({ isExternal }) => isExternal)).toHaveLength(5)
})
