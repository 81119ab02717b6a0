import { useMemo } from 'react'

import { useRecordState } from '../foundation/hooks/hooks.ts'
import { useSelectedGame } from '../page-shell/game-choice/game-choice.ts'
import { t } from '../texts/texts.ts'
import { InfoTooltipIcon, PageBody, PageTitle } from '../widgets/screen/screen.ts'
import { noFilters } from './arrange-builds.ts'
import { TableSection } from './builds-table.tsx'
import { MyBuildsDiskUsageSection, useDisks } from './disk-usage.tsx'
import { MyBuildsFilterBar } from './filter-bar.tsx'
import { useUninstall } from './uninstall.tsx'
import { useArranged, useMyBuilds } from './use-my-builds.ts'

export function MyBuildsPage() {
  const { game } = useSelectedGame()
  return game && <BuildsOfGame key={game.id} gameId={game.id} />
}

function BuildsOfGame({ gameId }: { gameId: string }) {
  const [filters, updateFilters] = useRecordState(noFilters)
  const { buildIds, facts, builds, isComplete, error, refresh } = useMyBuilds(gameId)
  const all = useMemo(() => builds && Object.values(builds), [builds])
  const visible = useArranged(facts, builds, filters)
  const disks = useDisks(buildIds, all)
  const uninstall = useUninstall()
  return (
    <PageBody foot={disks !== null && <MyBuildsDiskUsageSection disks={disks} />}>
      <PageTitle
        title={
          <>
            {t('AppComponent.myBuildsPage.title')}
            <InfoTooltipIcon
              tooltipId="my-builds"
              size={16}
              color="text-muted"
              content={t('AppComponent.myBuildsPage.desc')}
            />
          </>
        }
      />
      <MyBuildsFilterBar filters={filters} updateFilters={updateFilters} />
      <TableSection
        builds={all}
        visible={visible}
        filters={filters}
        isComplete={isComplete}
        error={error}
        onRefresh={refresh}
        isUninstalling={uninstall.isBusy}
        onUninstall={uninstall.ask}
      />
      {uninstall.dialog}
    </PageBody>
  )
}
