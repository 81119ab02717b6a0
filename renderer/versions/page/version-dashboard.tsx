import { startTransition, useEffect, useEffectEvent, useMemo, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'

import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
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
import { KindFilter } from './kind-filter.tsx'
import type { BuildKind } from './kind-filter.tsx'
import { hasBuild, SCREENFUL, useGameVersionBuildsLoader } from './version-builds.ts'
import type { BuildsOfVersion } from './version-builds.ts'

interface LinkedBuild {
  buildId: string | null
  isToBePlayed: boolean
}

/** The build to which a link leads, while the address names it. If that build does not exist, the link is dropped. */
function useLinkedBuild({ data, isGone }: ReturnType<typeof useGameVersionBuildsLoader>): LinkedBuild {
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
    // The build may be newer than the list, so the list is read again first.
    void isGone(missing).then((isGoneForGood) => isGoneForGood && !isOver && drop())
    return () => {
      isOver = true
    }
  }, [missing, isGone])
  return { buildId, isToBePlayed: search.get('play') === 'true' }
}

/** The filter only shows if the version has builds of both kinds. */
function useKindFilter(builds: BuildsOfVersion['builds']) {
  const [chosen, setKind] = useState<BuildKind>('all')
  const kindOf = ({ build }: (typeof builds)[number]): BuildKind =>
    isSmartBuild(build) ? 'smart' : 'regular'
  const hasBoth = new Set(builds.map(kindOf)).size > 1
  const isShown = (one: (typeof builds)[number]) => !hasBoth || chosen === 'all' || kindOf(one) === chosen
  return { isShown, filter: hasBoth && <KindFilter kind={chosen} onChoose={setKind} /> }
}

const LoadingBuilds = () => <LoadingState message={t('AppComponent.build.retrieveData')} />

export function VersionDashboard({ version }: { version: GameVersion }) {
  const { game_id: gameId, id, version_string } = version
  const reading = useGameVersionBuildsLoader({ gameId, version: { id, version_string } })
  const linked = useLinkedBuild(reading)
  const { data, error, readAgain, readAnew } = reading
  const { isShown, filter } = useKindFilter(data?.builds ?? [])
  if (!data && error) return <FailedState error={error} label="Builds" onRefresh={readAgain} />
  if (!data) return <LoadingBuilds />
  return (
    <>
      <PageTitle title={`${data.total} ${t('AppComponent.build.infoBuild.title')}`} right={filter} />
      {data.total === 0 ? (
        <NoBuildDetailData />
      ) : (
        <BuildCards
          gameId={gameId}
          builds={data.builds}
          // The build of a link shows even if the filter excludes it.
          isShown={(one) => isShown(one) || one.build.id === linked.buildId}
          linked={linked}
          readAgain={readAgain}
          readAnew={readAnew}
        />
      )}
    </>
  )
}

/**
 * Rendering hundreds of cards takes a moment, so they are added a screenful at a time, starting with those in sight.
 */
function useGrowingCount(total: number): number {
  const [count, setCount] = useState(SCREENFUL)
  useEffect(() => {
    if (count < total) startTransition(() => setCount(count + SCREENFUL))
  }, [count, total])
  return count
}

interface BuildCardsProps extends Pick<BuildsOfVersion, 'builds'> {
  gameId: string
  isShown(build: BuildsOfVersion['builds'][number]): boolean
  linked: LinkedBuild
  readAgain(): void
  readAnew(): void
}

function BuildCards({ gameId, builds, isShown, linked, readAgain, readAnew }: BuildCardsProps) {
  const { namespace, user } = useMember()
  const { game } = useSelectedGame()
  const buildIds = builds.map(({ build }) => build.id)
  const tokens = useCardAPISubscription({ query: 'byBuildIds', gameId, buildIds })
  const gameInfo = useMemo(() => game && { namespace, game }, [namespace, game])
  const count = useGrowingCount(builds.length)
  if (!tokens || !gameInfo) return <LoadingBuilds />
  return (
    <div className={styles.cards}>
      {builds
        .filter(isShown)
        .slice(0, count)
        .map((destination) => {
          const { id: buildId } = destination.build
          const token = tokens.get(buildId)
          const isLinked = linked.buildId === buildId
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
                isHighlighted={isLinked}
                isAutoPlay={isLinked && linked.isToBePlayed}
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
