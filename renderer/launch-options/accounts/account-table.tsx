import { EditIcon, TrashCanIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Button, ButtonSize, ButtonVariant, Radio, ScrollTable } from '../../widgets/screen/screen.ts'
import styles from './accounts.module.css'
import type { Account, Accounts } from './accounts.ts'
import { LoginMark } from './login-mark.tsx'
import type { Logins } from './logins.ts'

interface AccountTableProps {
  accounts: Accounts
  chosen: Account | undefined
  logins: Logins
  onChoose(account: Account): void
  onValidate(account: Account): void
  onEdit(account: Account): void
  onRemove(account: Account): void
}

export function AccountTable({ accounts, chosen, logins, ...on }: AccountTableProps) {
  const edit = t('GameInstallation.CustomPlayDialog.TXCloudManagementModal.tableHead.edit')
  const remove = t('GameInstallation.CustomPlayDialog.TXCloudManagementModal.tableHead.delete')
  const icon = { buttonVariant: ButtonVariant.text, buttonSize: ButtonSize.small }
  return (
    <ScrollTable
      className={styles.table}
      isTableDataExist={accounts.length > 0}
      noDataText="No accounts yet"
      tableHead={() => (
        <tr>
          <th aria-label="Chosen" />
          <th>{t('GameInstallation.CustomPlayDialog.TXCloudManagementModal.tableHead.email')}</th>
          <th>{t('GameInstallation.CustomPlayDialog.TXCloudManagementModal.tableHead.validate')}</th>
          <th>{edit}</th>
          <th>{remove}</th>
        </tr>
      )}
      tableContent={() =>
        accounts.map((account) => (
          <tr key={account.email}>
            <td>
              <Radio name={account.email} checked={account === chosen} onClick={() => on.onChoose(account)} />
            </td>
            <td>{account.email}</td>
            <td>
              <span className={styles.state}>
                <Button
                  buttonVariant={ButtonVariant.secondary}
                  buttonSize={ButtonSize.small}
                  onClick={() => on.onValidate(account)}
                >
                  {t('GameInstallation.CustomPlayDialog.TXCloudManagementModal.account.action.validate')}
                </Button>
                <LoginMark login={logins.of(account.email)} />
              </span>
            </td>
            <td>
              <Button
                {...icon}
                title={edit}
                icon={<EditIcon size={16} />}
                onClick={() => on.onEdit(account)}
              />
            </td>
            <td>
              <Button
                {...icon}
                title={remove}
                icon={<TrashCanIcon size={16} />}
                onClick={() => on.onRemove(account)}
              />
            </td>
          </tr>
        ))
      }
    />
  )
}
