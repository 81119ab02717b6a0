/** The rules for opening and choosing games. A host page under another brand may override them. */
import type { Game } from '../../../shared/api/games/records.ts'
import { UICustomizationHelper, useUICustomization } from '../../foundation/customization/customization.tsx'
import { isUserRoleAllowed, NIMBREL_ROLES } from '../../foundation/roles/roles.ts'

const { ADMIN, USER, DEVELOPER, QA } = NIMBREL_ROLES

type Games = readonly Game[]

export const DEFAULT_CHECK_IF_GAME_IS_SELECTABLE = (_games: Games, _gameId: string): boolean => true
export const DEFAULT_CHECK_IF_PAGE_IS_READY_FOR_GAME_SELECTION = (_games: Games): boolean => true
export const DEFAULT_CHECK_IF_USER_MAY_VIEW_GAME = ({ roles }: { roles: readonly string[] }): boolean =>
  isUserRoleAllowed(roles, [ADMIN, USER, DEVELOPER, QA])
/** If there is only one game, it opens without a choice. */
export const DEFAULT_GET_GAME_FOR_AUTOSELECT = (games: Games): Game | null =>
  games.length === 1 ? games[0]! : null

const defaults = {
  'gamePage.customCheckIfGameIsSelectable': DEFAULT_CHECK_IF_GAME_IS_SELECTABLE,
  'gamePage.customCheckIfPageIsReadyForGameSelection': DEFAULT_CHECK_IF_PAGE_IS_READY_FOR_GAME_SELECTION,
  'gamePage.customCheckIfUserMayViewGame': DEFAULT_CHECK_IF_USER_MAY_VIEW_GAME,
  'gamePage.customGetGameForAutoSelect': DEFAULT_GET_GAME_FOR_AUTOSELECT,
}

export function useGameRules(): typeof defaults {
  return {
    ...defaults,
    ...(UICustomizationHelper.getPageOverride(useUICustomization()) as Partial<typeof defaults>),
  }
}
