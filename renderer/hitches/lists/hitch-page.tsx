import { generatePath, useMatch, useNavigate, useParams } from 'react-router'

import { hitchPath } from '../../foundation/vocabulary/hub-routes.ts'
import { t } from '../../texts/texts.ts'
import { PageBody, PageTitle, TabHead, TabLink } from '../../widgets/screen/screen.ts'
import { HitchAggregatedPage } from './hitch-aggregated-page.tsx'
import { HitchListPage } from './hitch-list-page.tsx'

export function HitchPage() {
  const { gameId = '' } = useParams()
  const navigate = useNavigate()
  const isList = useMatch(hitchPath.list) !== null
  /** The tabs don't share their filters. */
  const openTab = (tab: 'list' | 'aggregated') =>
    void navigate(generatePath(hitchPath[tab], { gameId }), { replace: true })
  return (
    <PageBody>
      <PageTitle
        title={t('hitchReporter.pageTitle')}
        desc={t('hitchReporter.pageTitleDescription')}
        bottom={
          <TabHead>
            <TabLink tabId="list" text={t('hitchReporter.tab.list')} isActive={isList} changeTab={openTab} />
            <TabLink
              tabId="aggregated"
              text={t('hitchReporter.tab.aggregated')}
              isActive={!isList}
              changeTab={openTab}
            />
          </TabHead>
        }
      />
      {isList ? (
        <HitchListPage key={gameId} gameId={gameId} />
      ) : (
        <HitchAggregatedPage key={gameId} gameId={gameId} />
      )}
    </PageBody>
  )
}
