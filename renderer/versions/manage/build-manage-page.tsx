import { Activity, useEffect, useState } from 'react'

import type { BuildComplete } from '../../../shared/api/builds/records.ts'
import type { GameVersion } from '../../../shared/api/versions/records.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import { useAIAssistantContext, useMember } from '../../foundation/state/state.ts'
import { makeOptionsFromBuildList } from '../../page-shell/data/build-options.ts'
import { useBuildList } from '../../page-shell/data/builds.ts'
import { InputLabel, LoadingState, Select, SelectionStyles } from '../../widgets/screen/screen.ts'
import { FailedAnswer } from '../failed-answer.tsx'
import { NoBuildDetailData } from '../no-build.tsx'
import { BuildForm } from './build-form.tsx'
import type { BuildFormProps } from './build-form.tsx'
import { useEditedTexts } from './drafts.ts'
import { useManagedBuild } from './managed-build.ts'
import styles from './manage.module.css'

const ALL = { offset: 0, limit: 1000 }

export function BuildManagePage({ version }: { version: GameVersion }) {
  const { namespace } = useMember()
  const question = { namespace, gameId: version.game_id, gameVersionId: version.id, queryParams: ALL }
  const { data, error, fetchData } = useAnswer(useBuildList(), question)
  const load = () => void fetchData(question, { keepsData: true })
  const [chosenId, setChosenId] = useState<string | null>(null)
  const [changedIds, setChangedIds] = useState<readonly string[]>([])
  const [edited, onEdit] = useEditedTexts(version.id)

  // When reloading the list fails, the old list stays, and with it the member's unsaved text.
  if (!data && error) return <FailedAnswer error={error.error} onRefresh={load} />
  if (!data) return <LoadingState />
  // Builds whose status was changed move to the end.
  const builds = data.data.toSorted((a, b) => changedIds.indexOf(a.id) - changedIds.indexOf(b.id))
  const chosen = builds.find(({ id }) => id === chosenId) ?? data.data[0]
  if (!chosen) return <NoBuildDetailData />
  return (
    <div className={styles.manage}>
      <Select
        label={<InputLabel label="Build" className={styles.heading} />}
        selectionClassName={SelectionStyles.bordered}
        options={makeOptionsFromBuildList(builds)}
        value={chosen.id}
        onChange={setChosenId}
      />
      <ChosenBuild
        key={chosen.id}
        gameId={version.game_id}
        build={chosen}
        edited={edited}
        onEdit={onEdit}
        onChanged={() => setChangedIds((ids) => [...ids.filter((id) => id !== chosen.id), chosen.id])}
        readList={load}
      />
    </div>
  )
}

interface ChosenBuildProps extends Omit<BuildFormProps, 'managed' | 'readAgain' | 'isReading'> {
  build: BuildComplete
  readList(): void
}

function ChosenBuild({ gameId, build, readList, ...props }: ChosenBuildProps) {
  const question = { namespace: useMember().namespace, gameId, buildId: build.id }
  const { data, error, isFetching, fetchData } = useAnswer(useManagedBuild(), question)
  const { setContext } = useAIAssistantContext()
  const name = build.build_name || build.id.split('-')[0]!
  useEffect(() => setContext({ type: 'Build', name, id: build.id }), [name, build.id, setContext])

  async function readAgain() {
    // If this fails, a colleague may have deleted the build.
    await fetchData(question, { onError: readList })
  }
  function refresh() {
    readList()
    void readAgain()
  }
  if (!data && !error) return <LoadingState />
  return (
    <>
      {error && <FailedAnswer error={error.error} onRefresh={refresh} />}
      {data && (
        // Hidden instead of unmounted, so that unsaved text survives an error.
        <Activity mode={error ? 'hidden' : 'visible'}>
          <BuildForm {...props} gameId={gameId} managed={data} readAgain={readAgain} isReading={isFetching} />
        </Activity>
      )}
    </>
  )
}
