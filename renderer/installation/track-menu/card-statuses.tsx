import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'

import type { BuildComplete } from '../../../shared/api/builds/records.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useUpdateBuildStatusBuild } from '../../page-shell/data/builds.ts'
import { t } from '../../texts/texts.ts'
import type { CardDialogProps } from '../jobs/track-dialog.tsx'
import { useBuildRecord } from '../view/build-record.ts'
import { ChangeBuildStatusDialog } from './change-statuses.tsx'

interface BuildStatusesDialogProps {
  namespace: string
  gameId: string
  build: BuildComplete
  onSaved(): void
  onClose(): void
}

export function BuildStatusesDialog({ build, onSaved, onClose, ...asked }: BuildStatusesDialogProps) {
  const { mutate, isLoading } = useUpdateBuildStatusBuild()
  const client = useQueryClient()
  const notify = useNotify()
  const [begun] = useState(() => build.build_statuses?.map(({ cli_option }) => cli_option) ?? [])

  function readAgain(): void {
    onSaved()
    void client.invalidateQueries({ queryKey: useBuildRecord.key })
  }
  const save = (wanted: readonly string[]) =>
    void mutate(
      { ...asked, buildId: build.id, begun, wanted, onRepaired: readAgain },
      {
        onSuccess() {
          notify.success(t('installation.view.toast.buildStatusUpdate.success'))
          readAgain()
          onClose()
        },
        onError: () => notify.warn(t('installation.view.toast.buildStatusUpdate.failed')),
      },
    )

  return (
    <ChangeBuildStatusDialog
      {...asked}
      selectedBuildStatus={begun}
      isLoading={isLoading}
      onSave={save}
      onClose={onClose}
    />
  )
}

/** Edits the statuses of the build that the track delivers. */
export function CardStatusesDialog({ installation, trackForceUpdate, onClose }: CardDialogProps) {
  const { gameInfo, destination } = installation
  return (
    destination && (
      <BuildStatusesDialog
        namespace={gameInfo.namespace}
        gameId={gameInfo.game.id}
        build={destination.build}
        onSaved={trackForceUpdate}
        onClose={onClose}
      />
    )
  )
}
