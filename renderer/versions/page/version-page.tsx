import { useEffect, useState } from 'react'
import { useLocation, useParams } from 'react-router'

import { GameVersionCodec } from '../../../shared/api/versions/records.ts'
import { errorDecoder } from '../../../shared/request/backend-error.ts'
import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { BuildAttachmentProxy } from '../../foundation/proxies/proxies.ts'
import { useAIAssistantContext, useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { BarsIcon } from '../../icons/core/core-icons.ts'
import { useVersion } from '../../page-shell/data/versions.ts'
import { SidebarItem } from '../../page-shell/sidebar/sidebar-parts.tsx'
import { t } from '../../texts/texts.ts'
import { EmptyState, FailedState, LoadingState, PageBody } from '../../widgets/screen/screen.ts'
import { VersionDashboard } from './version-dashboard.tsx'
import { VersionSidebar } from './version-sidebar.tsx'
import styles from './page.module.css'

/** The list of versions hands the version's record on, so that the page has something to show at once. */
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

/** Whichever tab has asked for it. */
function useWordOfSavedFiles() {
  const notify = useNotify()
  useEffect(
    () => BuildAttachmentProxy.saveSuccessfully(() => notify.success(t('AppComponent.build.fileSaved'))),
    [notify],
  )
}

type Tab = 'dashboard'

export function VersionPageRoute() {
  const { version, error, isFetching, refresh } = useVersionOfAddress()
  const [tab, setTab] = useState<Tab>('dashboard')
  const { setContext } = useAIAssistantContext()
  useWordOfSavedFiles()
  const { id = '', version_string: name = '' } = version ?? {}
  useEffect(() => {
    if (id) setContext({ type: 'Version', name, id })
  }, [id, name, tab, setContext])

  return (
    <>
      <VersionSidebar name={name}>{version && <Tabs open={tab} onOpen={setTab} />}</VersionSidebar>
      <PageBody>
        {version ? (
          <VersionDashboard key={id} version={version} />
        ) : isFetching ? (
          <LoadingState />
        ) : (
          <NoVersion error={error} onRefresh={refresh} />
        )}
      </PageBody>
    </>
  )
}

function Tabs({ open, onOpen }: { open: Tab; onOpen(tab: Tab): void }) {
  const { pathname } = useLocation()
  return (
    <nav>
      <SidebarItem
        isLow
        path={pathname}
        name={t('AppComponent.menus.dashboard')}
        icon={<BarsIcon size={16} />}
        isSelected={open === 'dashboard'}
        clickData={CLICK_DATA_EVENTS.VERSIONS_VERSION_DETAIL_DASHBOARD}
        onClick={() => onOpen('dashboard')}
      />
    </nav>
  )
}

function NoVersion({ error, onRefresh }: { error: ExtendedFetchErrors | null; onRefresh(): void }) {
  return (
    <div className={styles.noVersion}>
      {error && <FailedVersion error={error} onRefresh={onRefresh} />}
      <EmptyState
        title={t('AppComponent.dashboard.noLatestStableBuild')}
        message={t('AppComponent.dashboard.noData')}
      />
    </div>
  )
}

function FailedVersion({ error, onRefresh }: { error: ExtendedFetchErrors; onRefresh(): void }) {
  if (!ExtendedFetchErrorsHelper.isHTTPError(error)) {
    return <FailedState error={error} label="Version" onRefresh={onRefresh} />
  }
  const { code, detail } = error.load.data
  return <FailedState title={`Error ${code}`} message={errorDecoder(detail)} onRefresh={onRefresh} />
}
