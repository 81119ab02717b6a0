import { useEffect, useState } from 'react'

import type { BuildComplete } from '../../../shared/api/builds/records.ts'
import type { GameVersion } from '../../../shared/api/versions/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useAIAssistantContext, useMember } from '../../foundation/state/state.ts'
import { makeOptionsFromBuildList } from '../../page-shell/data/build-options.ts'
import { useBuildList } from '../../page-shell/data/builds.ts'
import { InputLabel } from '../../widgets/app/input.tsx'
import { Select, SelectionStyles } from '../../widgets/app/select.tsx'
import { EmptyState, LoadingState, SectionHead } from '../../widgets/screen/screen.ts'
import { FailedAnswer } from '../failed-answer.tsx'
import { NoBuildDetailData } from '../no-build.tsx'
import { BuildStatusBlock } from './build-status.tsx'
import { useManagedBuild, useUpdateLaunchArguments, useUpdateManagedBuild } from './managed-build.ts'
import type { ManagedBuild } from './managed-build.ts'
import styles from './manage.module.css'
import { TextEditor } from './text-editor.tsx'

const ALL = { offset: 0, limit: 1000 }

/** The texts that are being edited stay so when another build is chosen. */
type EditedTexts = Partial<Record<'launchArguments' | 'releaseNotes', boolean>>

export function BuildManagePage({ version }: { version: GameVersion }) {
  const { namespace } = useMember()
  const question = { namespace, gameId: version.game_id, gameVersionId: version.id, queryParams: ALL }
  const { data, error, fetchData } = useAnswer(useBuildList(), question)
  const [chosenId, setChosenId] = useState<string | null>(null)
  const [changedIds, setChangedIds] = useState<readonly string[]>([])
  const [edited, setEdited] = useState<EditedTexts>({})

  if (error) return <FailedAnswer error={error.error} onRefresh={() => void fetchData(question)} />
  if (!data) return <LoadingState />
  // A changed build goes to the end.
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
        onEdit={(text) => setEdited((texts) => ({ ...texts, ...text }))}
        onChanged={() => {
          setChosenId(chosen.id)
          setChangedIds((ids) => [...ids.filter((id) => id !== chosen.id), chosen.id])
        }}
      />
    </div>
  )
}

interface ChosenBuildProps {
  gameId: string
  build: BuildComplete
  edited: EditedTexts
  onEdit(texts: EditedTexts): void
  /** Its status is another one. */
  onChanged(): void
}

function ChosenBuild({ gameId, build, ...props }: ChosenBuildProps) {
  const question = { namespace: useMember().namespace, gameId, buildId: build.id }
  const { data, error, fetchData } = useAnswer(useManagedBuild(), question)
  const { setContext } = useAIAssistantContext()
  const name = build.build_name || build.id.split('-')[0]!
  useEffect(() => setContext({ type: 'Build', name, id: build.id }), [name, build.id, setContext])

  const readAgain = async () => {
    await fetchData(question)
  }
  if (error) return <FailedAnswer error={error.error} onRefresh={() => void readAgain()} />
  if (!data) return <LoadingState />
  return <BuildForm {...props} gameId={gameId} managed={data} readAgain={readAgain} />
}

interface BuildFormProps extends Omit<ChosenBuildProps, 'build'> {
  managed: ManagedBuild
  readAgain(): Promise<void>
}

function BuildForm({ gameId, managed, edited, onEdit, onChanged, readAgain }: BuildFormProps) {
  const { namespace } = useMember()
  const { build, files } = managed
  const notify = useNotify()
  const statusChange = useUpdateManagedBuild()
  const notesChange = useUpdateManagedBuild()
  const argumentsChange = useUpdateLaunchArguments()
  const state = {
    namespace,
    gameId,
    gameVersionId: build.game_version_id,
    buildId: build.id,
    isStable: build.build_status || build.is_stable,
    isActive: build.is_active,
  }

  /** Tells how a change ended, and shows what has come of it. */
  async function end(change: ReturnType<typeof statusChange.mutate>, subject: string, verb = 'was') {
    const result = await change
    const isSaved = result !== null && !isLeft(result)
    if (isSaved) notify.success(`${subject} ${verb} updated`)
    else notify.warn(`${subject} not updated`)
    if (isSaved) await readAgain()
    return isSaved
  }
  const changeStatus = (isStable: string) =>
    end(statusChange.mutate({ ...state, isStable }, { onSuccess: onChanged }), 'Build status', 'were')
  return (
    <>
      <BuildStatusBlock
        namespace={namespace}
        gameId={gameId}
        managed={managed}
        isChanging={statusChange.isLoading}
        onChangeStatus={(status) => void changeStatus(status)}
      />
      <section>
        <SectionHead>Launch arguments</SectionHead>
        {files.phase === 'absent' && (
          <EmptyState
            title="No build"
            message="Once the build already uploaded, you can set the launch arguments"
          />
        )}
        {files.phase === 'unready' && <EmptyState title="No available build yet" />}
        {files.phase === 'ready' && (
          <TextEditor
            isCode
            label="Type argument commands"
            saved={files.launchArguments}
            isEditing={edited.launchArguments ?? false}
            onEdit={(launchArguments) => onEdit({ launchArguments })}
            onSave={(launchArguments) =>
              end(
                argumentsChange.mutate({
                  namespace,
                  gameId,
                  build,
                  argumentsId: files.argumentsId,
                  launchArguments,
                }),
                'Default launch arguments',
              )
            }
          />
        )}
      </section>
      <section>
        <SectionHead>
          <span className={styles.required}>*</span> Release Notes
        </SectionHead>
        <TextEditor
          label="Insert changes information for this current version"
          saved={build.release_notes}
          isEditing={edited.releaseNotes ?? false}
          onEdit={(releaseNotes) => onEdit({ releaseNotes })}
          onSave={(releaseNotes) => end(notesChange.mutate({ ...state, releaseNotes }), 'Release Notes')}
        />
      </section>
    </>
  )
}
