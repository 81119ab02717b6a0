import { useParams, generatePath, useLocation, useMatch, useNavigate } from 'react-router'

import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { crashMenus, crashPath } from '../../foundation/vocabulary/hub-routes.ts'
import { useCrashLimitReached } from './crash-limit.ts'
import { t } from '../../texts/texts.ts'
import { CrashLimitNotification, PageBody, PageTitle, TabHead, TabLink } from '../../widgets/screen/screen.ts'
import { CrashEventPage } from './crash-event-page.tsx'
import { CrashIssueTab } from './crash-issue-tab.tsx'
import styles from './lists.module.css'
import { useRememberedQuery } from './remembered-query.ts'

/** The page with both crash lists. Its tabs share the filters in the URL. */
export function CrashPage() {
  const { gameId = '' } = useParams()
  const { search } = useLocation()
  const navigate = useNavigate()
  const isAtEvents = useMatch(crashPath.events) !== null
  const { isCrashLimitReached } = useCrashLimitReached()
  // The issues tab first adds its default order to the URL.
  useRememberedQuery(isAtEvents || new URLSearchParams(search).has('sortBy'))

  function openTab(tab: keyof typeof crashMenus) {
    const query = new URLSearchParams(search)
    query.set('page', '1')
    const path = tab === 'event' ? crashPath.events : crashPath.issues
    void navigate({ pathname: generatePath(path, { gameId }), search: query.toString() }, { replace: true })
  }
  return (
    <PageBody>
      <PageTitle
        title={t('crashPage.pageTitle')}
        desc={t('crashPage.pageTitleDescriptions')}
        bottom={
          <TabHead>
            <TabLink
              tabId={crashMenus.issue}
              text={t('crashPage.tab.issues')}
              isActive={!isAtEvents}
              changeTab={openTab}
              clickData={CLICK_DATA_EVENTS.GAME_CRASHES_ISSUES_GROUP}
            />
            <TabLink
              tabId={crashMenus.event}
              text={t('crashPage.tab.events')}
              isActive={isAtEvents}
              changeTab={openTab}
              clickData={CLICK_DATA_EVENTS.GAME_CRASHES_EVENT_SINGLE}
            />
          </TabHead>
        }
      />
      {isCrashLimitReached && (
        <div className={styles.limit}>
          <CrashLimitNotification />
        </div>
      )}
      {isAtEvents ? (
        <CrashEventPage key={gameId} gameId={gameId} />
      ) : (
        <CrashIssueTab key={gameId} gameId={gameId} />
      )}
    </PageBody>
  )
}
