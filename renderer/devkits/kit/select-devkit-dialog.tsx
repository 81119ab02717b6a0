/** The dialogs in which members choose the devkit that their builds go to. */
import clsx from 'clsx'
import type { ReactNode, TdHTMLAttributes, ThHTMLAttributes } from 'react'

import { CheckCircleIcon } from '../../icons/app/app-icons.ts'
import { RichText, t } from '../../texts/texts.ts'
import {
  AlertV2,
  Button,
  ButtonSize,
  ButtonVariant,
  Dialog,
  DialogBody,
  DialogFooter,
  DialogHeader,
  Radio,
  RowActions,
  ScrollTable,
  ThreeDotsLoading,
} from '../../widgets/screen/screen.ts'
import { ConnectionBadge } from './badges.tsx'
import type { Connection } from './badges.tsx'
import styles from './select-devkit-dialog.module.css'

export const DevkitPlatformName = { ps5: 'PS5', ps4: 'PS4', xbox: 'Xbox', xsx: 'XSX' } as const
type PlatformKey = keyof typeof DevkitPlatformName

interface SelectDevkitDialogProps {
  platformName: PlatformKey
  /** One `Row` for each devkit. */
  children: ReactNode
  onClose(): void
  /** In place of the usual ones. Null leaves the information out. */
  title?: ReactNode
  info?: ReactNode
  /** `Head`s */
  tableHead?: ReactNode
  dialogFooter?: ReactNode
}

export function SelectDevkitDialog(props: SelectDevkitDialogProps) {
  const values = { platformName: DevkitPlatformName[props.platformName] }
  const { title, info, tableHead = <ConnectingHeads />, dialogFooter, onClose } = props
  return (
    <Dialog
      dialogHeader={
        <DialogHeader
          onClose={onClose}
          title={
            title ?? <RichText i18nKey="BuildDetailInstallation.selectDevkitDialog.title" values={values} />
          }
        />
      }
      dialogBody={
        <DialogBody>
          {info !== null && (
            <AlertV2
              type="info"
              message={
                info ?? (
                  <RichText i18nKey="BuildDetailInstallation.selectDevkitDialog.message" values={values} />
                )
              }
            />
          )}
          <ScrollTable
            className={styles.table}
            tableHead={() => <tr>{tableHead}</tr>}
            tableContent={() => props.children}
          />
        </DialogBody>
      }
      dialogFooter={
        <DialogFooter>
          {dialogFooter ?? (
            <Button fixed buttonVariant={ButtonVariant.secondary} onClick={onClose}>
              {t('common.close')}
            </Button>
          )}
        </DialogFooter>
      }
    />
  )
}

export const AddressHead = () => (
  <Head style={{ width: 128 }}>{t('BuildDetailInstallation.selectDevkitDialog.table.ipaddress')}</Head>
)
export const StatusHead = () => <Head>{t('BuildDetailInstallation.selectDevkitDialog.table.status')}</Head>

const ConnectingHeads = () => (
  <>
    <AddressHead />
    <StatusHead />
    <Head style={{ width: 112 }}>{t('BuildDetailInstallation.selectDevkitDialog.table.setDefault')}</Head>
    <Head style={{ width: 136 }} />
  </>
)

interface RowProps {
  /** Why the devkit cannot be chosen. */
  disabledBecause?: string | undefined
  isChosen?: boolean
  children: ReactNode
}

export const Row = ({ disabledBecause, isChosen, children }: RowProps) => (
  <tr title={disabledBecause} className={clsx(disabledBecause && styles.isOff, isChosen && styles.isChosen)}>
    {children}
  </tr>
)
export const Cell = (props: TdHTMLAttributes<HTMLTableCellElement>) => <td {...props} />
export const Head = (props: ThHTMLAttributes<HTMLTableCellElement>) => <th {...props} />

export const DefaultSign = () => (
  <span title="Default" className={styles.ok}>
    <CheckCircleIcon size={24} />
  </span>
)

interface ConnectingRowProps {
  address: string
  connection: Connection
  /** While it is not connected here: who works with it, or that nobody does. */
  status?: ReactNode
  isDefault: boolean
  isSettingDefault?: boolean
  onDefault(): void
  onConnect(): void
  onReconnect(): void
}

/** A devkit that can be connected and made the default. */
export function ConnectingRow(props: ConnectingRowProps) {
  const { address, connection, status, isDefault, isSettingDefault = false } = props
  return (
    <Row>
      <Cell>{address}</Cell>
      <Cell>{connection === 'none' && status ? status : <ConnectionBadge connection={connection} />}</Cell>
      <Cell>
        {isDefault ? (
          <DefaultSign />
        ) : isSettingDefault ? (
          <ThreeDotsLoading loadingSize="sm" />
        ) : (
          <Radio onClick={props.onDefault} />
        )}
      </Cell>
      <Cell>
        <RowActions>
          <ConnectButton {...props} />
        </RowActions>
      </Cell>
    </Row>
  )
}

function ConnectButton({ connection, onConnect, onReconnect }: ConnectingRowProps) {
  const small = { buttonSize: ButtonSize.small }
  switch (connection) {
    case 'disconnecting':
      return (
        <Button {...small} buttonVariant={ButtonVariant.secondary} disabled>
          {t('GameInstallation.PS5.DisconnectingDevkitButton')}
        </Button>
      )
    case 'connecting':
      return (
        <Button {...small} buttonVariant={ButtonVariant.secondary} disabled>
          {t('GameInstallation.PS5.ConnectingDevkitButton')}
        </Button>
      )
    case 'connected':
      return (
        <Button {...small} buttonVariant={ButtonVariant.secondary} onClick={onReconnect}>
          {t('GameInstallation.PS5.ReconnectDevkitButton')}
        </Button>
      )
    case 'none':
      return (
        <Button {...small} buttonVariant={ButtonVariant.primary} onClick={onConnect}>
          {t('GameInstallation.PS5.ConnectDevkit')}
        </Button>
      )
  }
}

interface ChoiceRowProps {
  address: string
  badges: ReactNode
  isChosen?: boolean
  /** Without it the devkit cannot be chosen. */
  onChoose?(): void
}

/** A devkit that a build can be sent to. */
export const ChoiceRow = ({ address, badges, isChosen = false, onChoose }: ChoiceRowProps) => (
  <Row isChosen={isChosen}>
    <Cell>{address}</Cell>
    <Cell>
      <span className={styles.badges}>{badges}</span>
    </Cell>
    <Cell>
      <RowActions>{onChoose && <Radio checked={isChosen} onClick={onChoose} />}</RowActions>
    </Cell>
  </Row>
)
