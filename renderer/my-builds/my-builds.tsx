/** The page with all builds of the open game that are installed on this machine, from any track. */
import { generatePath } from 'react-router'

import { CLICK_DATA_EVENTS } from '../foundation/vocabulary/click-data.ts'
import { gamePath } from '../foundation/vocabulary/hub-routes.ts'
import { DriveIcon } from '../icons/core/core-icons.ts'
import { lazily } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { t } from '../texts/texts.ts'

export const myBuilds: PageFeature = {
  menu: [
    {
      group: 'hub',
      label: t('mainMenu.label.myBuilds'),
      icon: <DriveIcon size={16} color="currentColor" strokeOpacity={1} />,
      path: (gameId) => generatePath(gamePath.myBuilds, { gameId }),
      clickData: CLICK_DATA_EVENTS.MY_BUILDS_MENU,
      tourStep: 'MY_BUILDS',
    },
  ],
  gameRoutes: [
    { path: gamePath.myBuilds, Component: lazily(() => import('./my-builds-page.tsx'), 'MyBuildsPage') },
  ],
}
