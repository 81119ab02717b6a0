import type { ReactNode } from 'react'
import { generatePath, useParams } from 'react-router'

import type { HitchSession } from '../../../shared/api/hitches/records.ts'
import { COMMON_FORMAT_TIMESTAMP_AM_PM, formatDate } from '../../foundation/dates/dates.ts'
import { cutLongText } from '../../foundation/helpers/helpers.ts'
import { useMember } from '../../foundation/state/state.ts'
import { gamePath } from '../../foundation/vocabulary/hub-routes.ts'
import { useHitchesOfSession, useHitchSession } from '../../page-shell/data/replies/hitches.ts'
import { t } from '../../texts/texts.ts'
import {
  EmptyState,
  FailedState,
  LoadingState,
  PageBody,
  PageTitle,
  SectionHead,
} from '../../widgets/screen/screen.ts'
import { FlightRecorder } from '../flight-recorder/flight-recorder.tsx'
import { deriveSessionStatus, formatDuration } from '../rules.ts'
import { SessionStatusBadge } from '../session-status-badge.tsx'
import styles from './session-page.module.css'
import { useToastOfError } from './use-toast-of-error.ts'

/** The page of a play session, with a timeline of its hitches. */
export function SessionDetailRoute() {
  const { gameId = '', sessionId = '' } = useParams()
  const { namespace } = useMember()
  const { data: session, error, refetch } = useHitchSession({ namespace, gameId, sessionId })

  function drawSession() {
    if (session) return <SessionDetailPage key={session.id} gameId={gameId} session={session} />
    if (error)
      return <FailedState title={t('sessionsList.error.loadFailed')} onRefresh={() => void refetch()} />
    if (session === undefined) return <LoadingState />
    return (
      <EmptyState
        title={t('sessionDetail.notFound.title')}
        message={t('sessionDetail.notFound.subtitle', { sessionId: cutLongText(sessionId) })}
      />
    )
  }

  return (
    <PageBody>
      <PageTitle
        breadcrumbs={[
          {
            to: generatePath(gamePath.sessions, { gameId }),
            label: t('sessionDetail.breadcrumb.sessions'),
          },
        ]}
        title={cutLongText(sessionId)}
        // Reserves the line while the session is loading.
        desc={session ? cutLongText(`${session.user_name} · ${session.gpu_name}`) : '\u00a0'}
        right={
          session && (
            <SessionStatusBadge status={deriveSessionStatus(session)} hitchCount={session.hitch_count} />
          )
        }
      />
      {drawSession()}
    </PageBody>
  )
}

function SessionDetailPage({ gameId, session }: { gameId: string; session: HitchSession }) {
  const { hitch_count: hitchCount, build_name, version } = session
  return (
    <>
      <dl className={styles.facts}>
        <Fact name={t('sessionDetail.meta.duration')}>{formatDuration(session.duration_seconds)}</Fact>
        <Fact name={t('sessionDetail.meta.build')}>{`${build_name} / ${version}`}</Fact>
        <Fact name={t('sessionDetail.meta.hitches')}>
          {`${hitchCount} ${t('sessionDetail.meta.detected')}`}
        </Fact>
        <Fact name={t('sessionDetail.meta.startedAt')}>
          {formatDate(session.started_at, COMMON_FORMAT_TIMESTAMP_AM_PM) || '-'}
        </Fact>
      </dl>
      <SectionHead note={hitchCount > 0 && t('sessionDetail.timeline.hint')}>
        {t('sessionDetail.timeline.title')}
      </SectionHead>
      <Drops gameId={gameId} session={session} />
    </>
  )
}

const Fact = ({ name, children }: { name: string; children: ReactNode }) => (
  <div>
    <dt>{name}</dt>
    <dd>{children}</dd>
  </div>
)

const none: never[] = []

function Drops({ gameId, session }: { gameId: string; session: HitchSession }) {
  const { namespace } = useMember()
  const { data, error, refetch } = useHitchesOfSession({ namespace, gameId, sessionId: session.id })
  const failed = t('sessionDetail.error.loadFailed')
  useToastOfError(error, failed)
  if (error && !data) return <FailedState title={failed} onRefresh={() => void refetch()} />
  if (data === undefined) return <LoadingState />
  return <FlightRecorder gameId={gameId} session={session} hitches={data ?? none} hasLinks />
}
