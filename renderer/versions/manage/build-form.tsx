import { useState } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { EmptyState, SectionHead } from '../../widgets/screen/screen.ts'
import { BuildStatusBlock } from './build-status.tsx'
import type { EditedTexts } from './drafts.ts'
import { useUpdateLaunchArguments, useUpdateManagedBuild } from './managed-build.ts'
import type { ManagedBuild } from './managed-build.ts'
import styles from './manage.module.css'
import { TextEditor } from './text-editor.tsx'

export interface BuildFormProps {
  gameId: string
  managed: ManagedBuild
  edited: EditedTexts
  onEdit(texts: EditedTexts): void
  /** Its status is another one. */
  onChanged(): void
  readAgain(): Promise<void>
}

export function BuildForm({ gameId, managed, edited, onEdit, onChanged, readAgain }: BuildFormProps) {
  const { namespace } = useMember()
  const { build, files } = managed
  const notify = useNotify()
  const buildChange = useUpdateManagedBuild()
  const argumentsChange = useUpdateLaunchArguments()
  // A change of the notes repeats the build's status. So it waits until that of the last change is known.
  const [isBusy, setIsBusy] = useState(false)
  const state = {
    namespace,
    gameId,
    gameVersionId: build.game_version_id,
    buildId: build.id,
    isStable: build.build_status || build.is_stable,
    isActive: build.is_active,
  }

  /** Tells how a change ended, and shows what has come of it. */
  async function end(change: ReturnType<typeof buildChange.mutate>, subject: string, verb = 'was') {
    setIsBusy(true)
    const result = await change
    const isSaved = result !== null && !isLeft(result)
    if (isSaved) notify.success(`${subject} ${verb} updated`)
    else notify.warn(`${subject} not updated`)
    if (isSaved) await readAgain()
    setIsBusy(false)
    return isSaved
  }
  const changeStatus = (isStable: string) =>
    end(buildChange.mutate({ ...state, isStable }, { onSuccess: onChanged }), 'Build status', 'were')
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
          draftId={`${build.id} notes`}
          label="Insert changes information for this current version"
          isBusy={isBusy}
          saved={build.release_notes}
          isEditing={edited.releaseNotes ?? false}
          onEdit={(releaseNotes) => onEdit({ releaseNotes })}
          onSave={(releaseNotes) => end(buildChange.mutate({ ...state, releaseNotes }), 'Release Notes')}
        />
      </section>
    </>
  )
}
