import type { useAffectedUserByIssueList } from '../../page-shell/data/replies/crashes.ts'
import { t } from '../../texts/texts.ts'
import {
  AffectedUserLink,
  Button,
  Dialog,
  DialogBody,
  DialogFooter,
  DialogHeader,
  ScrollTable,
  TableCell,
  TableHeader,
} from '../../widgets/screen/screen.ts'
import { ListEnd } from './list-end.tsx'

interface UserAffectedIssueModalProps {
  gameId: string
  users: ReturnType<typeof useAffectedUserByIssueList>
  onClose(): void
}

/** Lists the users and machines on which the crash occurred. */
export function UserAffectedIssueModal({ gameId, users, onClose }: UserAffectedIssueModalProps) {
  const { rows, isFetching } = users
  return (
    <Dialog
      dialogHeader={<DialogHeader title={t('issuePage.statistic.userAffected')} />}
      dialogBody={
        <DialogBody>
          <ScrollTable
            isLoading={isFetching && rows.length === 0}
            isTableDataExist={rows.length > 0}
            tableHead={() => (
              <tr>
                <TableHeader>{t('userAffectedIssueModal.user')}</TableHeader>
              </tr>
            )}
            tableContent={() =>
              rows.map(({ computer_name: computerName, user_name: userName, user_id: userId }) => (
                <tr key={[computerName, userName, userId].join('/')}>
                  <TableCell>
                    <AffectedUserLink
                      gameId={gameId}
                      computerName={computerName}
                      userName={userName}
                      userId={userId}
                    />
                  </TableCell>
                </tr>
              ))
            }
          />
          <ListEnd list={users} label={t('data.label.user')} />
        </DialogBody>
      }
      dialogFooter={
        <DialogFooter>
          <Button buttonVariant="secondary" fixed onClick={onClose}>
            {t('common.close')}
          </Button>
        </DialogFooter>
      }
    />
  )
}
