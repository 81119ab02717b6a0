/** The versions of a game, and the builds of each version. */
import { generatePath } from 'react-router'

import { isPowerUser, isQAUser } from '../foundation/roles/roles.ts'
import { CLICK_DATA_EVENTS } from '../foundation/vocabulary/click-data.ts'
import { gamePath, versionPath } from '../foundation/vocabulary/hub-routes.ts'
import { ListIcon } from '../icons/core/core-icons.ts'
import { lazily } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { t } from '../texts/texts.ts'
import { SavedFileNotices } from './saved-files.ts'
import { VersionsArea } from './versions-area.tsx'

export const versions: PageFeature = {
  gameWorkers: [SavedFileNotices],
  menu: [
    {
      group: 'hub',
      label: t('mainMenu.label.versions'),
      icon: <ListIcon size={16} />,
      path: (gameId) => generatePath(gamePath.versions, { gameId }),
      clickData: CLICK_DATA_EVENTS.VERSIONS_VERSION_LIST,
      tourStep: 'VERSION',
      isFor: ({ roles }) => isQAUser(roles) || isPowerUser(roles),
    },
  ],
  gameRoutes: [
    {
      path: gamePath.versions,
      Component: VersionsArea,
      children: [
        { index: true, Component: lazily(() => import('./list/versions-list.tsx'), 'VersionsListRoute') },
        {
          path: versionPath,
          Component: lazily(() => import('./page/version-page.tsx'), 'VersionPageRoute'),
        },
      ],
    },
  ],
}
