import { useEffect, useEffectEvent, useMemo } from 'react'
import { useNavigate, useSearchParams } from 'react-router'

import type { GameVersion } from '../../../shared/api/versions/records.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { useCardAPISubscription } from '../../installation-orchestration/installation-orchestration.ts'
import { InstallationView } from '../../installation/installation.ts'
import type { DestinationBuild } from '../../installation/installation.ts'
import { useSelectedGame } from '../../page-shell/game-choice/game-choice.ts'
import { t } from '../../texts/texts.ts'
import { FailedState, LoadingState, PageTitle } from '../../widgets/screen/screen.ts'
import { NoBuildDetailData } from '../no-build.tsx'
import styles from './page.module.css'
import { useVersionBuilds } from './version-builds.ts'

/** The build that a link has called, as long as the address names it. A link to a build that is not there is dropped. */
function useCalledBuild(builds: readonly DestinationBuild[] | null) {
  const [search] = useSearchParams()
  const navigate = useNavigate()
  const notify = useNotify()
  const buildId = search.get('buildId')
  const isMissing = buildId !== null && builds !== null && !builds.some(({ build }) => build.id === buildId)
  const drop = useEffectEvent(() => {
    notify.warn(t('AppComponent.build.notFound'))
    void navigate({ search: '' }, { replace: true })
  })
  useEffect(() => {
    if (isMissing) drop()
  }, [isMissing])
  return { buildId, isToBePlayed: search.get('play') === 'true' }
}

/** One card for each build of the version. */
export function VersionDashboard({ version }: { version: GameVersion }) {
  const { namespace, user } = useMember()
  const { game } = useSelectedGame()
  const { game_id: gameId, id, version_string } = version
  const { builds, error, readAgain, readAnew } = useVersionBuilds({ gameId, version: { id, version_string } })
  const buildIds = builds?.map(({ build }) => build.id)
  const tokens = useCardAPISubscription(buildIds ? { query: 'byBuildIds', gameId, buildIds } : null)
  const called = useCalledBuild(builds)
  const gameInfo = useMemo(() => game && { namespace, game }, [namespace, game])

  if (!builds && error) return <FailedState error={error} label="Builds" onRefresh={readAgain} />
  if (!builds || !tokens || !gameInfo) return <LoadingState />
  return (
    <>
      <PageTitle title={`${tokens.size} ${t('AppComponent.build.infoBuild.title')}`} />
      {builds.length === 0 && <NoBuildDetailData />}
      <div className={styles.cards}>
        {builds.map((destination) => {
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
    </>
  )
}
