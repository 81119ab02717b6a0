import { useState } from 'react'

import { useOpened } from '../foundation/hooks/hooks.ts'
import { PlatformSymbol } from '../foundation/platforms/platforms.ts'
import { isAdminUser, isPowerUser } from '../foundation/roles/roles.ts'
import { useMember } from '../foundation/state/state.ts'

import { EditIcon, TrashCanIcon } from '../icons/core/core-icons.ts'
import { usePlatforms } from '../page-shell/shared-state/platforms.ts'
import { t } from '../texts/texts.ts'
import {
  Button,
  Dialog,
  DialogBody,
  DialogHeader,
  EmptyState,
  ItemList,
  ListItem,
  LoadingState,
  RowActions,
} from '../widgets/screen/screen.ts'
import { DeletePresetDialog } from './delete-preset.tsx'
import styles from './launch-options.module.css'
import { PresetMark } from './preset-choice.tsx'
import { PresetForm } from './preset-form.tsx'
import { TypeFilter } from './type-filter.tsx'
import type { PresetType } from './type-filter.tsx'
import { usePresets } from './presets.ts'
import type { Preset } from './presets.ts'

interface LaunchArgumentsDialogProps {
  namespace: string
  gameId: string
  onClose(): void
}

/** The dialog that is open on top of the list. */
type Opened = { t: 'form'; preset?: Preset } | { t: 'deletion'; preset: Preset }

const isShown = ({ id }: Preset, type: PresetType): boolean =>
  type === 'all' || (type === 'global') === (id !== undefined)

/** The presets of the game: those of this machine, and those that all members share. */
export function LaunchArgumentsDialog({ namespace, gameId, onClose }: LaunchArgumentsDialogProps) {
  const game = { namespace, gameId }
  const { presets, isLoading, readAgain } = usePresets(game)
  const [type, setType] = useState<PresetType>('all')
  const { opened, open, close } = useOpened<Opened>()
  const shown = presets
    .filter((preset) => isShown(preset, type))
    .sort((one, other) => one.label.localeCompare(other.label))

  return (
    <Dialog
      dialogHeader={<DialogHeader title={t('launchArgumentsDialog.header.title')} onClose={onClose} />}
      dialogBody={
        <DialogBody className={styles.list}>
          {isLoading ? (
            <LoadingState />
          ) : (
            <>
              <div className={styles.bar}>
                {presets.length > 0 && <TypeFilter value={type} onChange={setType} />}
                <Button className={styles.add} onClick={() => open({ t: 'form' })}>
                  {t('launchArgumentsDialog.button.addNew')}
                </Button>
              </div>
              {shown.length === 0 ? (
                <EmptyState
                  title={t('launchArgumentsDialog.emptyLaunchArguments.title')}
                  message={t('launchArgumentsDialog.emptyLaunchArguments.description')}
                />
              ) : (
                <ItemList isRuled>
                  {shown.map((preset) => (
                    <PresetRow
                      key={preset.id ?? `own ${preset.label}`}
                      preset={preset}
                      onEdit={() => open({ t: 'form', preset })}
                      onDelete={() => open({ t: 'deletion', preset })}
                    />
                  ))}
                </ItemList>
              )}
            </>
          )}
          {opened?.t === 'form' && (
            <PresetForm
              {...game}
              {...(opened.preset && { preset: opened.preset })}
              readAgain={readAgain}
              onClose={close}
            />
          )}
          {opened?.t === 'deletion' && (
            <DeletePresetDialog {...game} preset={opened.preset} onDeleted={readAgain} onClose={close} />
          )}
        </DialogBody>
      }
    />
  )
}

interface PresetRowProps {
  preset: Preset
  onEdit(): void
  onDelete(): void
}

/** Shared presets can be edited by power users and deleted by administrators. */
function PresetRow({ preset, onEdit, onDelete }: PresetRowProps) {
  const { roles } = useMember().user
  const platforms = usePlatforms()
  const platform = platforms.data.find(({ id }) => id === preset.platformId)
  const icon = { buttonVariant: 'text', buttonSize: 'small' } as const
  return (
    <ListItem
      avatar={<PresetMark {...preset} />}
      title={preset.label}
      subtitle={
        <>
          {platform && <PlatformSymbol platform={platform.name.replace('-editor', '')} />}{' '}
          <span className={styles.code}>{preset.argument}</span>
        </>
      }
      rightComponent={
        <RowActions>
          {(!preset.id || isPowerUser(roles)) && (
            <Button {...icon} title={t('common.edit')} icon={<EditIcon size={16} />} onClick={onEdit} />
          )}
          {(!preset.id || isAdminUser(roles)) && (
            <Button
              {...icon}
              title={t('common.delete')}
              icon={<TrashCanIcon size={16} />}
              onClick={onDelete}
            />
          )}
        </RowActions>
      }
    />
  )
}
