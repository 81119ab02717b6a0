import { useEffect, useState } from 'react'
import { useLocation, useParams } from 'react-router'

import { GameVersionCodec } from '../../../shared/api/versions/records.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import { diagnosticLogProxy } from '../../foundation/proxies/proxies.ts'
import { isPowerUser } from '../../foundation/roles/roles.ts'
import { useAIAssistantContext, useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { BarsIcon, EditIcon } from '../../icons/core/core-icons.ts'
import { useVersion } from '../../page-shell/data/versions.ts'
import { SidebarItem } from '../../page-shell/sidebar/sidebar-parts.tsx'
import { t } from '../../texts/texts.ts'
import { EmptyState, LoadingState, PageBody } from '../../widgets/screen/screen.ts'
import { FailedAnswer } from '../failed-answer.tsx'
import { VersionDashboard } from './version-dashboard.tsx'
import { BuildManagePage } from '../manage/build-manage-page.tsx'
import { VersionSidebar } from './version-sidebar.tsx'
import styles from './page.module.css'

/** The versions list passes the record on in the link's state, so that the page can show it while loading. */
function useVersionOfAddress() {
  const { namespace } = useMember()
  const { gameId = '', versionId = '' } = useParams()
  const { state } = useLocation()
  const question = { namespace, gameId, gameVersionId: versionId }
  const { data, error, isFetching, fetchData } = useAnswer(useVersion(), question)
  const listed = GameVersionCodec.is(state) && state.id === versionId ? state : null
  const refresh = () => void fetchData(question)
  return { version: error ? null : (data ?? listed), error: error?.error ?? null, isFetching, refresh }
}

/** Support looks for this line in the log to see whether a link has opened the page. */
const useLogLine = () => useEffect(() => void diagnosticLogProxy.writeLog('Redirect Page'), [])

type Tab = 'dashboard' | 'manage'

export function VersionPageRoute() {
  const { version, error, isFetching, refresh } = useVersionOfAddress()
  const [chosenTab, setTab] = useState<Tab>('dashboard')
  const canManage = isPowerUser(useMember().user.roles)
  const tab = canManage ? chosenTab : 'dashboard'
  const { setContext } = useAIAssistantContext()
  useLogLine()
  const { id = '', version_string: name = '' } = version ?? {}
  useEffect(() => {
    if (id) setContext({ type: 'Version', name, id })
  }, [id, name, tab, setContext])

  function drawVersion() {
    if (!version) return isFetching ? <LoadingState /> : <NoVersion error={error} onRefresh={refresh} />
    const Page = tab === 'manage' ? BuildManagePage : VersionDashboard
    return <Page key={id} version={version} />
  }

  return (
    <>
      <VersionSidebar name={name}>
        {version && <Tabs open={tab} canManage={canManage} onOpen={setTab} />}
      </VersionSidebar>
      <PageBody name={version && tab === 'dashboard' ? '' : name || t('AppComponent.menus.manage')}>
        {drawVersion()}
      </PageBody>
    </>
  )
}

interface TabsProps {
  open: Tab
  canManage: boolean
  onOpen(tab: Tab): void
}

function Tabs({ open, canManage, onOpen }: TabsProps) {
  const { pathname } = useLocation()
  return (
    <nav aria-label="Pages of the version">
      <SidebarItem
        isLow
        path={pathname}
        name={t('AppComponent.menus.dashboard')}
        icon={<BarsIcon size={16} />}
        isSelected={open === 'dashboard'}
        clickData={CLICK_DATA_EVENTS.VERSIONS_VERSION_DETAIL_DASHBOARD}
        onClick={() => onOpen('dashboard')}
      />
      {canManage && (
        <SidebarItem
          isLow
          path={pathname}
          name={t('AppComponent.menus.manage')}
          icon={<EditIcon size={16} />}
          isSelected={open === 'manage'}
          clickData={CLICK_DATA_EVENTS.VERSIONS_VERSION_DETAIL_MANAGE}
          onClick={() => onOpen('manage')}
        />
      )}
    </nav>
  )
}

function NoVersion({ error, onRefresh }: { error: ExtendedFetchErrors | null; onRefresh(): void }) {
  return (
    <div className={styles.noVersion}>
      {error && <FailedAnswer error={error} onRefresh={onRefresh} />}
      <EmptyState
        title={t('AppComponent.dashboard.noLatestStableBuild')}
        message={t('AppComponent.dashboard.noData')}
      />
    </div>
  )
}
