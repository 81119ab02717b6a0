import { useId, useState } from 'react'

import type { BuildStatus } from '../../../shared/api/builds/records.ts'
import { useQueryBuildStatusList } from '../../page-shell/data/builds.ts'
import { t } from '../../texts/texts.ts'
import { BareCheckbox } from '../../widgets/screen/screen.ts'
import { FormDialog, LoadingState } from '../../widgets/screen/screen.ts'
import { areSameStatuses, isNotSet, notSet, toggleBuildStatus } from './build-statuses.ts'
import styles from './track-menu.module.css'

interface ChangeBuildStatusDialogProps {
  namespace: string
  gameId: string
  /** The `cli_option` of each status. */
  selectedBuildStatus: readonly string[]
  isLoading: boolean
  onSave(selection: readonly string[]): void
  onClose(): void
}

/** Only lets the member choose. The caller saves. */
export function ChangeBuildStatusDialog(props: ChangeBuildStatusDialogProps) {
  const { namespace, gameId, selectedBuildStatus, isLoading, onSave, onClose } = props
  const [selection, setSelection] = useState(selectedBuildStatus)
  const { data, isLoading: isReading } = useQueryBuildStatusList({ namespace, gameId })
  const statuses = data?.data ?? []
  const ofStudio = statuses.filter((status) => !status.is_default)

  const rowsOf = (list: readonly BuildStatus[]) =>
    list.map(({ id, name, cli_option }) => (
      <Status
        key={id}
        name={name}
        isChosen={selection.includes(cli_option)}
        onClick={() => setSelection(toggleBuildStatus(selection, cli_option))}
      />
    ))

  return (
    <FormDialog
      title={t('InstallationView.changeStatusModal.title')}
      action={t('common.save')}
      onAction={areSameStatuses(selection, selectedBuildStatus) ? undefined : () => onSave(selection)}
      isBusy={isLoading}
      onClose={onClose}
    >
      <p>{t('InstallationView.changeStatusModal.description')}</p>
      {isReading ? (
        <LoadingState />
      ) : (
        <div className={styles.statuses}>
          <Status
            name={t('InstallationView.changeStatusModal.tbd')}
            isChosen={isNotSet(selection)}
            onClick={() => setSelection(notSet)}
          />
          <h3>{t('InstallationView.changeStatusModal.defaultBuildStatuses')}</h3>
          {rowsOf(statuses.filter((status) => status.is_default && !isNotSet([status.cli_option])))}
          {ofStudio.length > 0 && <h3>{t('InstallationView.changeStatusModal.customBuildStatuses')}</h3>}
          {rowsOf(ofStudio)}
        </div>
      )}
    </FormDialog>
  )
}

function Status({ name, isChosen, onClick }: { name: string; isChosen: boolean; onClick(): void }) {
  const id = useId()
  return (
    <div className={styles.status} onClick={onClick}>
      <BareCheckbox value={isChosen} aria-labelledby={id} />
      <span id={id}>{name.toLowerCase()}</span>
    </div>
  )
}
