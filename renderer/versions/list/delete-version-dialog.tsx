import { useLocation } from 'react-router'

import type { GameVersion } from '../../../shared/api/versions/records.ts'
import { isOvertaken } from '../../foundation/backend/backend.ts'
import { fileLogger } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useDeleteVersion } from '../../page-shell/data/versions.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'

interface VersionsDeleteModalProps {
  version: GameVersion
  onDeleted(): void
  onClose(): void
}

export function VersionsDeleteModal({ version, onDeleted, onClose }: VersionsDeleteModalProps) {
  const { namespace } = useMember()
  const { pathname } = useLocation()
  const notify = useNotify()
  const { mutate, isLoading } = useDeleteVersion()

  function remove() {
    const place = { namespace, gameId: version.game_id, gameVersionId: version.id }
    void mutate(
      { namespace, version },
      {
        onSuccess() {
          const message = { info: 'Successfully delete game version from version page', ...place, pathname }
          fileLogger({ scope: '[handleDeleteBuild]', message })
          notify.success('Successfully deleted!')
          onDeleted()
          onClose()
        },
        onError(failure) {
          notify.failure(failure)
          if (isOvertaken(failure)) onDeleted()
          onClose()
        },
      },
    )
  }
  return (
    <FormDialog
      isQuestion
      isDestructive
      tint="warning"
      title="Delete Confirmation"
      action="Delete"
      onAction={remove}
      isBusy={isLoading}
      onClose={onClose}
    >
      <p>
        All associated data such as metadata, builds, sessions and crash events will be permanently deleted.
        This action cannot be undone.
      </p>
      <p>Are you sure you want to proceed?</p>
    </FormDialog>
  )
}
