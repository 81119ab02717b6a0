import { useTask } from '../../foundation/hooks/hooks.ts'
import { TOAST_MS, useNotify } from '../../foundation/overlay/overlay.ts'
import { RichText, t } from '../../texts/texts.ts'
import { Button, ButtonSize, ButtonVariant, RowActions } from '../../widgets/screen/screen.ts'
import { DevkitBadge } from '../kit/badges.tsx'
import {
  Cell,
  DefaultSign,
  DevkitPlatformName,
  Head,
  Row,
  SelectDevkitDialog,
} from '../kit/select-devkit-dialog.tsx'
import { useXboxBuild } from './builds.ts'
import type { XboxDevkit, XboxDevkits, XboxType } from './devkits.ts'
import { LinkBadge } from './link-badge.tsx'
import { useXboxLink } from './link.ts'

interface ChooseDefaultDialogProps {
  /** The type of console that the build is for. */
  type: XboxType
  folder: string
  devkits: XboxDevkits
  onClose(): void
}

/** The dialog in which members choose the default devkit for their cards. */
export function ChooseDefaultDialog({ type, folder, devkits, onClose }: ChooseDefaultDialogProps) {
  const notify = useNotify()
  const { isBusy, run } = useTask()
  const platform = type === 'xsx' ? 'xsx' : 'xbox'
  const values = { platformName: DevkitPlatformName[platform] }
  const { list = [] } = devkits
  const fitting = list.filter((devkit) => devkit.type === type)
  const rows = [...fitting, ...list.filter((devkit) => !fitting.includes(devkit))]

  async function setDefault({ address }: XboxDevkit): Promise<void> {
    if (!(await devkits.setDefault(address, type))) {
      notify.warn(`${address} could not be made the default`)
      return
    }
    const text =
      type === 'xsx'
        ? t('InstallationXSX.defaultDevkit.success')
        : t('InstallationXbox.defaultDevkit.success')
    notify.success(text, TOAST_MS)
    onClose()
  }
  return (
    <SelectDevkitDialog
      platformName={platform}
      title={<RichText i18nKey="BuildDetailInstallation.xbox.selectDevkitDialog.title" values={values} />}
      info={<RichText i18nKey="BuildDetailInstallation.xbox.selectDevkitDialog.info" values={values} />}
      tableHead={
        <>
          <Head style={{ width: 104 }}>
            {t('BuildDetailInstallation.xbox.selectDevkitDialog.tableHead.ipAddress')}
          </Head>
          <Head>{t('BuildDetailInstallation.xbox.selectDevkitDialog.tableHead.devkitName')}</Head>
          <Head style={{ width: 140 }}>
            {t('BuildDetailInstallation.xbox.selectDevkitDialog.tableHead.status')}
          </Head>
          <Head style={{ width: 64 }}>
            {t('BuildDetailInstallation.xbox.selectDevkitDialog.tableHead.isInstalled')}
          </Head>
          <Head style={{ width: 128 }} />
        </>
      }
      onClose={onClose}
    >
      {rows.map((devkit) => (
        <DevkitRow
          key={devkit.address}
          devkit={devkit}
          type={type}
          folder={folder}
          isBusy={isBusy}
          onChoose={() => run(() => setDefault(devkit))}
        />
      ))}
    </SelectDevkitDialog>
  )
}

interface DevkitRowProps extends Pick<ChooseDefaultDialogProps, 'type' | 'folder'> {
  devkit: XboxDevkit
  isBusy: boolean
  onChoose(): void
}

function findObstacle({ type }: XboxDevkit, wanted: XboxType): string | undefined {
  if (type === null) return t('GameInstallation.Xbox.unknownDevkitType')
  return type === wanted ? undefined : t('GameInstallation.Xbox.gameDoesNotSupportThisDevkit')
}

function DevkitRow({ devkit, type, folder, isBusy, onChoose }: DevkitRowProps) {
  const link = useXboxLink(devkit.address)
  const { data: build } = useXboxBuild(link.data ? devkit.address : null, folder)
  const obstacle = findObstacle(devkit, type)

  function describeStatus() {
    if (build?.running) return <DevkitBadge isGood>RUNNING</DevkitBadge>
    if (obstacle) return <DevkitBadge>{devkit.type === null ? 'UNKNOWN' : 'NOT SUPPORTED'}</DevkitBadge>
    return build?.packageFullName ? <DevkitBadge isGood>INSTALLED</DevkitBadge> : <LinkBadge link={link} />
  }
  return (
    <Row disabledBecause={obstacle}>
      <Cell>{devkit.address}</Cell>
      <Cell>{devkit.name}</Cell>
      <Cell>{describeStatus()}</Cell>
      <Cell>{devkit.isDefault && !obstacle && <DefaultSign />}</Cell>
      <Cell>
        {!obstacle && (
          <RowActions>
            <Button
              buttonSize={ButtonSize.small}
              buttonVariant={ButtonVariant.secondary}
              disabled={devkit.isDefault || isBusy}
              onClick={onChoose}
            >
              {t('GameInstallation.Xbox.setAsDefault')}
            </Button>
          </RowActions>
        )}
      </Cell>
    </Row>
  )
}
