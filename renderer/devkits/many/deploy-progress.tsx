import type { PS5InstallerDevice } from '../../../shared/devkits/ps5/deploys.ts'
import { Fill } from '../../installation/installation.ts'
import { t } from '../../texts/texts.ts'
import { Button, ButtonSize, ButtonVariant } from '../../widgets/screen/screen.ts'
import { BusyLine } from '../kit/busy-line.tsx'
import { CardLink, StateRow } from '../kit/card-middle.tsx'
import { calculateTotalProgress, findCurrentPosition } from './track-deploys.ts'
import { useArrived } from './use-arrived.ts'

interface DeployProgressProps {
  entries: readonly PS5InstallerDevice[]
  isGroup: boolean
  /** False while another build is being installed. Its progress is not shown here. */
  isInstalling: boolean
  isCancelling: boolean
  onDetails(): void
  onCancel(): void
}

/** Shown in a card while its build is being deployed. */
export function DeployProgress(props: DeployProgressProps) {
  const { entries, isGroup, isInstalling, isCancelling, onDetails, onCancel } = props
  const told = useArrived()
  const arrived = isInstalling ? told : 0
  const position = findCurrentPosition(entries)
  const share = isGroup ? calculateTotalProgress(position, entries.length, arrived) : arrived
  const cancel = isGroup ? t('GameInstallation.PS5.cancelAllDevices') : t('GameInstallation.PS5.cancelDevice')
  return (
    <>
      <StateRow
        second={isGroup && <CardLink onClick={onDetails}>{t('GameInstallation.PS5.showDetails')}</CardLink>}
        action={
          <Button
            buttonVariant={ButtonVariant.secondary}
            buttonSize={ButtonSize.small}
            disabled={isCancelling || arrived === 0}
            onClick={onCancel}
          >
            {isCancelling ? t('GameInstallation.PS5.cancelling') : cancel}
          </Button>
        }
      >
        {isGroup
          ? t('GameInstallation.PS5.deployingMultiple', {
              totalDoneDevices: position,
              totalDevices: entries.length,
            })
          : t('GameInstallation.PS5.deploying')}
      </StateRow>
      {share > 0 ? <Fill line={share} /> : <BusyLine />}
    </>
  )
}
