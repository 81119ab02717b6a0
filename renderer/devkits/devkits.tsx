/** Consoles and phones: their settings, and how builds are deployed to them. Each platform has its own folder. */
import { generatePath } from 'react-router'

import { CLICK_DATA_EVENTS } from '../foundation/vocabulary/click-data.ts'
import { ConsoleManagerPath, gamePath } from '../foundation/vocabulary/hub-routes.ts'
import { DeviceGroupIcon } from '../icons/app/app-icons.ts'
import { DevkitWish } from '../installation-orchestration/automation/automation.ts'
import { fill, lazily, Redirect } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { t } from '../texts/texts.ts'
import { platforms } from './platforms.ts'
import { firstTab, tabs } from './tabs.ts'

export { DevkitResultsProvider } from './results-provider.tsx'

const toFirstTab = <Redirect to={ConsoleManagerPath.prefixed(firstTab.path)} />

export const devkits: PageFeature = {
  menu: [
    {
      group: 'hub',
      label: t('mainMenu.label.devices'),
      icon: <DeviceGroupIcon size={16} />,
      path: (gameId) => generatePath(gamePath.devices, { gameId }),
      clickData: CLICK_DATA_EVENTS.DEVICES_MENU,
      tourStep: 'DEVICES',
      isFor: ({ platform }) => platform !== 'darwin',
    },
  ],
  gameRoutes: [
    {
      path: gamePath.devices,
      Component: lazily(() => import('./devices-page.tsx'), 'DevicesPage'),
      children: [
        ...tabs.map(({ path, Page }) => ({
          path: `${ConsoleManagerPath.prefixed(path)}/*`,
          Component: Page,
        })),
        { index: true, element: toFirstTab },
        { path: '*', element: toFirstTab },
      ],
    },
  ],
  parts: [
    ...platforms.flatMap(({ parts = [] }) => parts),
    fill(
      DevkitWish,
      lazily(() => import('./automation/devkit-wish.tsx'), 'DevkitWishPart'),
    ),
  ],
  gameWorkers: [
    ...platforms.flatMap(({ gameWorkers = [] }) => gameWorkers),
    lazily(() => import('./automation/auto-deploy.tsx'), 'AutoDeploy'),
  ],
}
