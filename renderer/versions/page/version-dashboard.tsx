import { startTransition, useEffect, useEffectEvent, useMemo, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'

import type { GameVersion } from '../../../shared/api/versions/records.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { useCardAPISubscription } from '../../installation-orchestration/installation-orchestration.ts'
import { InstallationView } from '../../installation/installation.ts'
import { useSelectedGame } from '../../page-shell/game-choice/game-choice.ts'
import { t } from '../../texts/texts.ts'
import { FailedState, LoadingState, PageTitle } from '../../widgets/screen/screen.ts'
import { NoBuildDetailData } from '../no-build.tsx'
import styles from './page.module.css'
import { hasBuild, SCREENFUL, useVersionBuilds } from './version-builds.ts'
import type { BuildsOfVersion } from './version-builds.ts'

interface CalledBuild {
  buildId: string | null
  isToBePlayed: boolean
}

/** The build that a link has called, as long as the address names it. A link to a build that is not there is dropped. */
function useCalledBuild({ data, isGone }: ReturnType<typeof useVersionBuilds>): CalledBuild {
  const [search] = useSearchParams()
  const navigate = useNavigate()
  const notify = useNotify()
  const buildId = search.get('buildId')
  const isAllKnown = data?.builds.length === data?.total
  const missing = data && isAllKnown && buildId && !hasBuild(data, buildId) ? buildId : null
  const drop = useEffectEvent(() => {
    notify.warn(t('AppComponent.build.notFound'))
    void navigate({ search: '' }, { replace: true })
  })
  useEffect(() => {
    if (missing === null) return
    let isOver = false
    // The list may be older than the build.
    void isGone(missing).then((isGoneForGood) => isGoneForGood && !isOver && drop())
    return () => {
      isOver = true
    }
  }, [missing, isGone])
  return { buildId, isToBePlayed: search.get('play') === 'true' }
}

export function VersionDashboard({ version }: { version: GameVersion }) {
  const { game_id: gameId, id, version_string } = version
  const reading = useVersionBuilds({ gameId, version: { id, version_string } })
  const called = useCalledBuild(reading)
  const { data, error, readAgain, readAnew } = reading
  if (!data && error) return <FailedState error={error} label="Builds" onRefresh={readAgain} />
  if (!data) return <LoadingState />
  return (
    <>
      <PageTitle title={`${data.total} ${t('AppComponent.build.infoBuild.title')}`} />
      {data.total === 0 ? (
        <NoBuildDetailData />
      ) : (
        <BuildCards
          gameId={gameId}
          builds={data.builds}
          called={called}
          readAgain={readAgain}
          readAnew={readAnew}
        />
      )}
    </>
  )
}

/** Hundreds of cards take a moment. Those in sight do not wait for the others, which come a screenful at a time. */
function useGrowingCount(total: number): number {
  const [count, setCount] = useState(SCREENFUL)
  useEffect(() => {
    if (count < total) startTransition(() => setCount(count + SCREENFUL))
  }, [count, total])
  return count
}

interface BuildCardsProps extends Pick<BuildsOfVersion, 'builds'> {
  gameId: string
  called: CalledBuild
  readAgain(): void
  readAnew(): void
}

/** One card for each build of the version. */
function BuildCards({ gameId, builds, called, readAgain, readAnew }: BuildCardsProps) {
  const { namespace, user } = useMember()
  const { game } = useSelectedGame()
  const buildIds = builds.map(({ build }) => build.id)
  const tokens = useCardAPISubscription({ query: 'byBuildIds', gameId, buildIds })
  const gameInfo = useMemo(() => game && { namespace, game }, [namespace, game])
  const count = useGrowingCount(builds.length)
  if (!tokens || !gameInfo) return <LoadingState />
  return (
    <div className={styles.cards}>
      {builds.slice(0, count).map((destination) => {
        const { id: buildId } = destination.build
        const token = tokens.get(buildId)
        const isCalled = called.buildId === buildId
        return (
          token && (
            <InstallationView
              key={buildId}
              token={token}
              gameInfo={gameInfo}
              track={null}
              channel={null}
              destinationId={buildId}
              destination={destination}
              platform={null}
              subscribed
              actionDisabled={false}
              disableBrowse={false}
              isVersionPage
              isDeleteAction
              isHighlighted={isCalled}
              isAutoPlay={isCalled && called.isToBePlayed}
              roles={user.roles}
              clickDataThreeDots={CLICK_DATA_EVENTS.VERSIONS_VERSION_DETAIL_BUILD_THREE_DOTS}
              trackForceUpdate={readAgain}
              refreshBuilds={readAnew}
            />
          )
        )
      })}
    </div>
  )
}
