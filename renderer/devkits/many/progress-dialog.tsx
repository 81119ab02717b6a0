import type { ReactNode } from 'react'

import type { DeployStatus, PS5InstallerDevice } from '../../../shared/devkits/ps5/deploys.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  ButtonSize,
  ButtonVariant,
  Dialog,
  DialogBody,
  DialogHeader,
  Progress,
  RowActions,
  ScrollTable,
  TwoLines,
} from '../../widgets/screen/screen.ts'
import styles from './many.module.css'
import { calculateTotalProgress, findCurrentPosition, nameOfDevkit } from './track-deploys.ts'
import { useArrived } from './use-arrived.ts'

interface DeploymentProgressDialogProps {
  entries: readonly PS5InstallerDevice[]
  /** False if no build of this card is being installed. */
  isInstalling: boolean
  isCancelling: boolean
  onSkip(entry: PS5InstallerDevice): void
  onCancel(): void
  onCancelAll(): void
  onClose(): void
}

/** Shows the deploys to all devkits of a group. */
export function DeploymentProgressDialog(props: DeploymentProgressDialogProps) {
  const { entries, isInstalling, onClose } = props
  return (
    <Dialog
      dialogHeader={
        <DialogHeader title={t('InstallationView.dialog.deployProgress.title')} onClose={onClose} />
      }
      dialogBody={
        <DialogBody>
          {isInstalling && <Summary {...props} />}
          <ScrollTable
            className={styles.deploys}
            tableContent={() =>
              entries.map((entry) => (
                <tr key={entry.hostName}>
                  <DeployRow {...props} entry={entry} />
                </tr>
              ))
            }
          />
        </DialogBody>
      }
    />
  )
}

function Summary({ entries, isCancelling, onCancelAll }: DeploymentProgressDialogProps) {
  const arrived = useArrived()
  const position = findCurrentPosition(entries)
  const total = entries.length
  return (
    <div className={styles.summary}>
      <span>
        {t('InstallationView.dialog.deployTo.deployingCount', {
          totalDevicesDeploying: position,
          totalDevice: total,
        })}
      </span>
      <Progress percentage={calculateTotalProgress(position, total, arrived)} />
      <Button
        buttonVariant={ButtonVariant.secondary}
        disabled={isCancelling || arrived === 0}
        onClick={onCancelAll}
      >
        {t('InstallationView.dialog.deployTo.cancelAll')}
      </Button>
    </div>
  )
}

const small = { buttonVariant: ButtonVariant.secondary, buttonSize: ButtonSize.small }

interface CellsProps {
  name: ReactNode
  state: ReactNode
  action?: ReactNode
}

const Cells = ({ name, state, action }: CellsProps) => (
  <>
    <td role="rowheader">{name}</td>
    <td style={{ width: 192 }}>{state}</td>
    <td style={{ width: 108 }}>
      <RowActions>{action}</RowActions>
    </td>
  </>
)

const ends: Record<Exclude<DeployStatus, 'enqueue' | 'in_progress'>, ReactNode> = {
  cancelled: t('InstallationView.dialog.deployTo.status.cancelled'),
  skipped: t('InstallationView.dialog.deployTo.status.skipped'),
  failed: <span className={styles.failed}>{t('InstallationView.dialog.deployTo.status.failed')}</span>,
  success: <span className={styles.success}>{t('InstallationView.dialog.deployTo.status.success')}</span>,
}

function DeployRow({ entry, ...props }: DeploymentProgressDialogProps & { entry: PS5InstallerDevice }) {
  const { deployStatus: status } = entry
  const name = nameOfDevkit(entry)
  if (status === null) return null
  if (status === 'in_progress') return <InProgress {...props} name={name} />
  if (status !== 'enqueue') return <Cells name={<TwoLines isValue>{name}</TwoLines>} state={ends[status]} />
  return (
    <Cells
      name={<TwoLines isValue>{name}</TwoLines>}
      state={t('InstallationView.dialog.deployTo.status.queued')}
      action={
        <Button {...small} onClick={() => props.onSkip(entry)}>
          {t('InstallationView.dialog.deployTo.skip')}
        </Button>
      }
    />
  )
}

type InProgressProps = Pick<DeploymentProgressDialogProps, 'isCancelling' | 'onCancel'> & { name: string }

function InProgress({ name, isCancelling, onCancel }: InProgressProps) {
  const arrived = useArrived()
  return (
    <Cells
      name={<TwoLines>{name}</TwoLines>}
      state={<Progress percentage={arrived} />}
      action={
        <Button {...small} disabled={isCancelling || arrived === 0} onClick={onCancel}>
          {isCancelling
            ? t('InstallationView.dialog.deployTo.canceling')
            : t('InstallationView.dialog.deployTo.cancel')}
        </Button>
      }
    />
  )
}
