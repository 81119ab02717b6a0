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
  /** The platform's name in the default texts. */
  platformName?: PlatformKey
  /** One `Row` for each devkit. */
  children: ReactNode
  onClose(): void
  /** Replace the default texts. Null hides the information. */
  title?: ReactNode
  info?: ReactNode
  /** `Head` elements. Null for devices that are described in two lines each. */
  tableHead?: ReactNode
  dialogFooter?: ReactNode
}

export function SelectDevkitDialog(props: SelectDevkitDialogProps) {
  const { platformName, title, info, tableHead = <ConnectingHeads />, dialogFooter, onClose } = props
  const values = { platformName: platformName ? DevkitPlatformName[platformName] : '' }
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
            className={clsx(styles.table, tableHead === null && styles.list)}
            rowSize={tableHead === null ? 'large' : 'medium'}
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
  /** Called for clicks anywhere in the row. The keyboard reaches the row's radio button. */
  onChoose?: (() => void) | undefined
  children: ReactNode
}

export const Row = ({ disabledBecause, isChosen, onChoose, children }: RowProps) => (
  <tr
    title={disabledBecause}
    className={clsx(disabledBecause && styles.isOff, isChosen && styles.isChosen)}
    onClick={onChoose}
  >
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

interface ConnectButtonProps {
  connection: Connection
  onConnect(): void
  /** Undefined if a connected devkit cannot be connected again. */
  onReconnect?(): void
}

interface ConnectingRowProps extends ConnectButtonProps {
  address: string
  /** See `ConnectionBadge`. */
  connecting?: string | undefined
  /** Shown while the devkit is not connected to this machine: who uses it, or that it is free. */
  status?: ReactNode
  isDefault: boolean
  isSettingDefault?: boolean
  onDefault(): void
}

/** A row for a devkit that can be connected and made the default. */
export function ConnectingRow(props: ConnectingRowProps) {
  const { address, connection, connecting, status, isDefault, isSettingDefault = false } = props
  return (
    <Row>
      <Cell>{address}</Cell>
      <Cell>
        {connection === 'none' && status ? (
          status
        ) : (
          <ConnectionBadge connection={connection} connecting={connecting} />
        )}
      </Cell>
      <Cell>
        {isDefault ? (
          <DefaultSign />
        ) : isSettingDefault ? (
          <ThreeDotsLoading loadingSize="sm" />
        ) : (
          <Radio name={address} onClick={props.onDefault} />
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

export function ConnectButton({ connection, onConnect, onReconnect }: ConnectButtonProps) {
  const small = { buttonSize: ButtonSize.small }
  const connect = t('GameInstallation.PS5.ConnectDevkit')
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
        <Button
          {...small}
          buttonVariant={ButtonVariant.secondary}
          disabled={!onReconnect}
          onClick={onReconnect}
        >
          {onReconnect ? t('GameInstallation.PS5.ReconnectDevkitButton') : connect}
        </Button>
      )
    case 'none':
      return (
        <Button {...small} buttonVariant={ButtonVariant.primary} onClick={onConnect}>
          {connect}
        </Button>
      )
  }
}

interface ChoiceRowProps {
  address: string
  badges: ReactNode
  isChosen?: boolean
  /** Undefined if the devkit cannot be chosen. */
  onChoose?(): void
}

/** A row for a devkit to which a build can be sent. */
export const ChoiceRow = ({ address, badges, isChosen = false, onChoose }: ChoiceRowProps) => (
  <Row isChosen={isChosen}>
    <Cell>{address}</Cell>
    <Cell>
      <span className={styles.badges}>{badges}</span>
    </Cell>
    <Cell>
      <RowActions>{onChoose && <Radio name={address} checked={isChosen} onClick={onChoose} />}</RowActions>
    </Cell>
  </Row>
)
