import { useState } from 'react'

import { ExtendedFetchErrorsHelper } from '../../shared/request/failures.ts'
import { isOvertaken, useBegun } from '../foundation/backend/backend.ts'
import type { HookError } from '../foundation/backend/backend.ts'
import { useTask } from '../foundation/hooks/hooks.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { isPowerUser } from '../foundation/roles/roles.ts'
import { useMember } from '../foundation/state/state.ts'
import {
  useCreateLaunchArgumentPreset,
  useUpdateLaunchArgument,
} from '../page-shell/data/launch-arguments.ts'
import { t } from '../texts/texts.ts'
import { FormInput } from '../widgets/screen/screen.ts'
import { FormDialog, Note } from '../widgets/screen/screen.ts'
import { StudioPlatformSelect, useIsOffered } from './platform-select.tsx'
import type { Preset } from './presets.ts'
import { PresetTypes } from './preset-types.tsx'
import { savePresetOfMachine } from './save-preset.ts'

interface PresetFormProps {
  namespace: string
  gameId: string
  /** The preset to edit. Missing for a new one. */
  preset?: Preset
  /** Reloads the list behind the form. */
  readAgain(): void
  onClose(): void
}

/** Creates or edits a preset, for this machine or for all members of the game. */
export function PresetForm({ namespace, gameId, preset, readAgain, onClose }: PresetFormProps) {
  const canShare = isPowerUser(useMember().user.roles)
  const [isShared, setIsShared] = useState(preset?.id !== undefined)
  const [name, setName] = useState(preset?.label ?? '')
  const [argument, setArgument] = useState(preset?.argument ?? '')
  const [platformId, setPlatformId] = useState(preset?.platformId ?? null)
  const { save, isBusy, nameError } = useSaving({ namespace, gameId, preset, isShared, readAgain, onClose })
  const isPlatformChosen = useIsOffered(platformId)
  const isWhole = name.trim() !== '' && argument !== '' && platformId !== null && isPlatformChosen

  return (
    <FormDialog
      title={
        preset
          ? t('AppComponent.launchArgumentsDialog.header.update.title')
          : t('AppComponent.launchArgumentsDialog.header.add.title')
      }
      action={preset ? t('common.update') : t('common.add')}
      onAction={isWhole ? () => save({ label: name, argument, platformId }) : undefined}
      isBusy={isBusy}
      onClose={onClose}
    >
      <PresetTypes isShared={isShared} canShare={canShare} onChange={preset ? undefined : setIsShared} />
      {isShared && <Note type="warning">{t('AppComponent.launchArgumentsDialog.option.global.alert')}</Note>}
      <FormInput
        label="Name"
        required
        autoFocus
        placeholder={t('AppComponent.launchArgumentsDialog.input.name.placeholder')}
        value={name}
        onChange={({ target }) => setName(target.value)}
        errorMessage={nameError}
      />
      <FormInput
        label="Launch arguments"
        required
        placeholder={t('AppComponent.launchArgumentsDialog.input.launchArgument.placeholder')}
        value={argument}
        onChange={({ target }) => setArgument(target.value)}
      />
      <StudioPlatformSelect value={platformId} onChange={setPlatformId} />
    </FormDialog>
  )
}

const toBody = ({ label, argument, platformId }: Preset) => ({
  name: label,
  value: argument,
  platform_id: platformId,
})

interface Saving extends PresetFormProps {
  isShared: boolean
}

function useSaving({ namespace, gameId, preset, isShared, readAgain, onClose }: Saving) {
  const [nameError, setNameError] = useState('')
  const { isBusy, run } = useTask()
  const creation = useCreateLaunchArgumentPreset()
  const update = useUpdateLaunchArgument()
  const { begun, noteRefusal } = useBegun(preset ? toBody(preset) : {})
  const notify = useNotify()

  function onSuccess() {
    notify.success(
      preset
        ? t('AppComponent.launchArgumentsDialog.toast.update.success')
        : t('AppComponent.launchArgumentsDialog.toast.add.success'),
    )
    readAgain()
    onClose()
  }

  function onError(failure: HookError) {
    noteRefusal(failure)
    // A colleague's change may be the reason for the refusal, so show the current list.
    readAgain()
    if (ExtendedFetchErrorsHelper.matchHTTPError(failure.error, 409))
      return setNameError(t('AppComponent.launchArgumentsDialog.input.error.duplicate'))
    notify.failure(failure)
    if (isOvertaken(failure)) onClose()
  }

  async function saveHere(next: Preset) {
    const isSaved = await savePresetOfMachine({ gameId, preset: next, instead: preset?.label })
    if (isSaved) return onSuccess()
    setNameError(t('AppComponent.launchArgument.editLaunchArgument.error.labelExist'))
  }

  async function save(next: Preset) {
    setNameError('')
    if (!isShared) return saveHere(next)
    const body = toBody(next)
    const ending = { onSuccess, onError }
    return preset?.id
      ? update.mutate(
          { namespace, gameId, presetId: preset.id, begun, wanted: body, onRepaired: readAgain },
          ending,
        )
      : creation.mutate({ namespace, gameId, body: { ...body, game_id: gameId } }, ending)
  }

  return { save: (next: Preset) => run(() => save(next)), nameError, isBusy }
}
