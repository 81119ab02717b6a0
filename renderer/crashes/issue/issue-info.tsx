import { useState } from 'react'
import { generatePath } from 'react-router'

import type { Issue } from '../../../shared/api/crash-issues/records.ts'
import { formatNumber } from '../../../shared/text/numbers.ts'
import { CLICK_DATA_EVENTS_WEB } from '../../foundation/vocabulary/click-data.ts'
import { gamePath } from '../../foundation/vocabulary/hub-routes.ts'
import { useAffectedUserByIssueList } from '../../page-shell/data/replies/crashes.ts'
import { t } from '../../texts/texts.ts'
import { CommonError, PageTitle, Tag, Text, ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import styles from './issue.module.css'
import { UserAffectedIssueModal } from './users-dialog.tsx'
import { VersionAffectedDropdown } from './version-dropdown.tsx'

/** Longer titles are cut, because they would leave no space for the rest of the page. */
const LONGEST_TITLE = 340

interface IssueInfoProps {
  namespace: string
  gameId: string
  issueId: string
  issue: Issue | null
  isFetching: boolean
}

export function IssueInfo({ issue, isFetching, ...asked }: IssueInfoProps) {
  const message = issue?.exception_message ?? ''
  return (
    <PageTitle
      className={styles.head}
      breadcrumbs={[
        {
          to: generatePath(gamePath.crash, { gameId: asked.gameId }),
          label: t('issueInfo.crashReporter'),
        },
      ]}
      title={
        isFetching ? (
          <ThreeDotsLoading loadingSize="sm" />
        ) : message.length > LONGEST_TITLE ? (
          <Text withShowMore>{message}</Text>
        ) : (
          message
        )
      }
      bottom={
        <div className={styles.facts}>
          <VersionAffectedDropdown {...asked} />
          <UserAffected {...asked} />
        </div>
      }
    />
  )
}

function UserAffected(asked: Omit<IssueInfoProps, 'issue' | 'isFetching'>) {
  const users = useAffectedUserByIssueList(asked)
  const [isOpen, setIsOpen] = useState(false)
  const { total = 0, error, isFetching } = users
  return (
    <>
      <Tag
        label={t('issuePage.statistic.userAffected')}
        value={
          isFetching && !isOpen ? (
            <ThreeDotsLoading loadingSize="sm" />
          ) : total > 0 ? (
            formatNumber(total)
          ) : (
            '-'
          )
        }
        clickData={CLICK_DATA_EVENTS_WEB.GAME_CRASH_DETAIL_USER_AFFECTED}
        {...(total > 0 && { onClick: () => setIsOpen(true) })}
      />
      {error && <CommonError onlyMessage error={error.error} label={t('data.label.affectedUser')} />}
      {isOpen && (
        <UserAffectedIssueModal gameId={asked.gameId} users={users} onClose={() => setIsOpen(false)} />
      )}
    </>
  )
}
