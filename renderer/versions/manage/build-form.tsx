import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { readRelease } from '../../page-shell/data/calls/builds.ts'
import { EmptyState, SectionHead } from '../../widgets/screen/screen.ts'
import { BuildStatusBlock } from './build-status.tsx'
import type { EditedTexts } from './drafts.ts'
import { useEditLaunchArguments, useEditRelease } from './managed-build.ts'
import type { ManagedBuild } from './managed-build.ts'
import styles from './manage.module.css'
import { TextEditor } from './text-editor.tsx'

export interface BuildFormProps {
  gameId: string
  managed: ManagedBuild
  edited: EditedTexts
  onEdit(texts: EditedTexts): void
  /** Called when the build's status has changed. */
  onChanged(): void
  readAgain(): Promise<void>
  isReading: boolean
}

export function BuildForm(props: BuildFormProps) {
  const { gameId, managed, edited, onEdit, onChanged, readAgain, isReading } = props
  const { namespace } = useMember()
  const { build, files } = managed
  const notify = useNotify()
  const releaseEdit = useEditRelease()
  const argumentsEdit = useEditLaunchArguments()
  const isBusy = releaseEdit.isLoading || argumentsEdit.isLoading || isReading
  const place = { namespace, gameId, buildId: build.id }
  const release = readRelease(build)

  /** Shows how an edit has ended and reloads the build. */
  async function end(edit: ReturnType<typeof releaseEdit.mutate>, subject: string, verb = 'was') {
    const result = await edit
    const isSaved = result !== null && !isLeft(result)
    const isContested = result && isLeft(result) && result.left.load.sign === 'ChangedMeanwhileError'
    if (isSaved) notify.success(`${subject} ${verb} updated`)
    else if (isContested) notify.failure(result.left)
    else notify.warn(`${subject} not updated`)
    if (isSaved || isContested) await readAgain()
    return isSaved
  }
  const changeStatus = (status: string) => {
    const onRepaired = () => {
      onChanged()
      return readAgain()
    }
    const edit = { ...place, begun: { status: release.status }, wanted: { status }, onRepaired }
    return end(releaseEdit.mutate(edit, { onSuccess: onChanged }), 'Build status', 'were')
  }
  return (
    <>
      <BuildStatusBlock
        namespace={namespace}
        gameId={gameId}
        managed={managed}
        isChanging={isBusy}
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
            draftId={`${build.id} arguments`}
            isBusy={isBusy}
            title="Launch arguments"
            label="Type argument commands"
            saved={files.launchArguments}
            isEditing={edited.launchArguments ?? false}
            onEdit={(launchArguments) => onEdit({ launchArguments })}
            onSave={(texts) => {
              const edit = { ...place, buildId: files.argumentsId, isSmart: isSmartBuild(build), ...texts }
              return end(argumentsEdit.mutate(edit), 'Default launch arguments')
            }}
          />
        )}
      </section>
      <section>
        <SectionHead>
          <span className={styles.required}>*</span> Release Notes
        </SectionHead>
        <TextEditor
          draftId={`${build.id} notes`}
          title="Release Notes"
          label="Insert changes information for this current version"
          isBusy={isBusy}
          saved={release.notes}
          isEditing={edited.releaseNotes ?? false}
          onEdit={(releaseNotes) => onEdit({ releaseNotes })}
          onSave={({ begun, wanted }) => {
            const notes = { begun: { notes: begun }, wanted: { notes: wanted } }
            const edit = { ...place, ...notes, onRepaired: readAgain }
            return end(releaseEdit.mutate(edit), 'Release Notes')
          }}
        />
      </section>
    </>
  )
}
