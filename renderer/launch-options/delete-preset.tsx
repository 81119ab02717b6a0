import { isOvertaken } from '../foundation/backend/backend.ts'
import type { HookError } from '../foundation/backend/backend.ts'
import { useTask } from '../foundation/hooks/hooks.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { launchArgumentProxy } from '../foundation/proxies/proxies.ts'
import { useDeleteLaunchArgumentPreset } from '../page-shell/data/launch-arguments.ts'
import { t } from '../texts/texts.ts'
import { FormDialog } from '../widgets/screen/screen.ts'
import type { Preset } from './presets.ts'

interface DeletePresetDialogProps {
  namespace: string
  gameId: string
  preset: Preset
  onDeleted(): void
  onClose(): void
}

export function DeletePresetDialog(props: DeletePresetDialogProps) {
  const { namespace, gameId, preset, onDeleted, onClose } = props
  const { mutate } = useDeleteLaunchArgumentPreset()
  const { isBusy, run } = useTask()
  const notify = useNotify()

  function onSuccess() {
    notify.success(t('AppComponent.deleteLaunchArgument.toast.success'))
    onDeleted()
    onClose()
  }

  function onError(failure: HookError) {
    notify.failure(failure)
    if (!isOvertaken(failure)) return
    onDeleted()
    onClose()
  }

  async function remove() {
    if (preset.id) {
      const seen = { namespace, gameId, presetId: preset.id, name: preset.label, value: preset.argument }
      await mutate(seen, { onSuccess, onError })
      return
    }
    await launchArgumentProxy.removeLaunchArgument({ gameId, label: preset.label })
    onSuccess()
  }

  return (
    <FormDialog
      isQuestion
      title={t('AppComponent.deleteLaunchArgument.title')}
      action={t('common.delete')}
      isDestructive
      dismissal={t('common.no')}
      onAction={() => run(remove)}
      isBusy={isBusy}
      onClose={onClose}
    >
      <p>{t('AppComponent.deleteLaunchArgument.confirmDeleteTrack', { label: preset.label })}</p>
      <p>{t('AppComponent.deleteLaunchArgument.confirmDelete')}</p>
    </FormDialog>
  )
}
