/** The areas of a game whose pages are not built yet. Each line goes when its feature brings its own. */
import { generatePath } from 'react-router'

import { CLICK_DATA_EVENTS } from '../foundation/vocabulary/click-data.ts'
import { gamePath, menus } from '../foundation/vocabulary/hub-routes.ts'
import { DeviceGroupIcon, EmptyDataIcon } from '../icons/app/app-icons.ts'
import { t } from '../texts/texts.ts'
import { ErrorNoDataPage } from '../widgets/app/error-content.tsx'
import { GameListContentNoGame } from './game-choice/game-list.tsx'
import { OnlyWithHitchReports } from './hooks/hitch-reports.tsx'
import type { MenuEntry, PageFeature } from './page-feature.tsx'

const StillToCome = () => (
  <ErrorNoDataPage errorImage={<EmptyDataIcon />} errorTitle="This page is still to come." />
)

const area = (path: string, entry?: Omit<MenuEntry, 'group' | 'path'>): PageFeature => ({
  gameRoutes: [{ path: `${path}/*`, Component: StillToCome }],
  menu: entry && [{ ...entry, group: 'hub', path: (gameId) => generatePath(path, { gameId }) }],
})

export const toCome: readonly PageFeature[] = [
  // A studio's first game will be made there.
  { routes: [{ path: `/:namespace${menus.createGame}`, Component: GameListContentNoGame }] },
  area(gamePath.devices, {
    label: t('mainMenu.label.devices'),
    icon: <DeviceGroupIcon size={16} />,
    clickData: CLICK_DATA_EVENTS.DEVICES_MENU,
    tourStep: 'DEVICES',
    isFor: ({ platform }) => platform !== 'darwin',
  }),
  area(gamePath.crash),
  {
    gameRoutes: [
      {
        Component: OnlyWithHitchReports,
        children: [gamePath.hitches, gamePath.sessions].map((path) => ({
          path: `${path}/*`,
          Component: StillToCome,
        })),
      },
    ],
  },
]
