import { useQueryClient } from '@tanstack/react-query'

import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useUpdateBuildStatusBuild } from '../../page-shell/data/builds.ts'
import { t } from '../../texts/texts.ts'
import type { CardDialogProps } from '../jobs/track-dialog.tsx'
import { useBuildRecord } from '../view/build-record.ts'
import { ChangeBuildStatusDialog } from './change-statuses.tsx'

/** The statuses of the build that the card's track delivers. */
export function CardStatusesDialog({ installation, trackForceUpdate, onClose }: CardDialogProps) {
  const { mutate, isLoading } = useUpdateBuildStatusBuild()
  const client = useQueryClient()
  const notify = useNotify()
  const build = installation.destination?.build
  if (!build) return null
  const asked = { namespace: installation.gameInfo.namespace, gameId: installation.gameInfo.game.id }

  const save = (selection: readonly string[]) =>
    void mutate(
      { ...asked, buildId: build.id, cliOptions: [...selection] },
      {
        onSuccess() {
          notify.success(t('installation.view.toast.buildStatusUpdate.success'))
          trackForceUpdate()
          void client.invalidateQueries({ queryKey: useBuildRecord.key })
          onClose()
        },
        onError: () => notify.warn(t('installation.view.toast.buildStatusUpdate.failed')),
      },
    )

  return (
    <ChangeBuildStatusDialog
      {...asked}
      selectedBuildStatus={build.build_statuses?.map(({ cli_option }) => cli_option) ?? []}
      isLoading={isLoading}
      onSave={save}
      onClose={onClose}
    />
  )
}
