import clsx from 'clsx'
import { generatePath, Link } from 'react-router'

import type { GameVersion } from '../../../shared/api/versions/records.ts'
import { errorDecoder } from '../../../shared/request/backend-error.ts'
import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { formatCount } from '../../../shared/text/numbers.ts'
import { formatPrefferedDateFormat, TIME_WITH_SECOND_FORMAT } from '../../foundation/dates/dates.ts'
import { isAdminUser } from '../../foundation/roles/roles.ts'
import { useMember, usePreferredDateFormat } from '../../foundation/state/state.ts'
import { CLICK_DATA_ATTRIBUTE, CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { versionPath } from '../../foundation/vocabulary/hub-routes.ts'
import { TrashCanIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import {
  DropdownItem,
  DropdownMenu,
  EmptyState,
  FailedState,
  ScrollTable,
  TableCell,
  TableHeader,
} from '../../widgets/screen/screen.ts'
import styles from './list.module.css'

interface VersionsListTableProps {
  /** Null until the first page has loaded. */
  versions: readonly GameVersion[] | null
  /** The page, the order, the search and the filters. */
  question: string
  error: ExtendedFetchErrors | null
  isFetching: boolean
  /** True with a search or a platform filter. */
  isNarrowed: boolean
  onRefresh(): void
  onDelete(version: GameVersion): void
}

export function VersionsListTable(props: VersionsListTableProps) {
  const { versions, question, error, isFetching, isNarrowed, onRefresh, onDelete } = props
  const canDelete = isAdminUser(useMember().user.roles)
  const hasRows = versions !== null && versions.length > 0 && !error
  return (
    <ScrollTable
      question={question}
      isLoading={isFetching && !hasRows}
      isFetching={isFetching}
      isTableDataExist={hasRows}
      errorMessage={
        error ? (
          <VersionListDefaultErrorScreen error={error} onClickRefresh={onRefresh} />
        ) : (
          !hasRows &&
          (isNarrowed ? (
            <EmptyState title={t('AppComponent.noResultsFound')} />
          ) : (
            <EmptyState
              title={t('AppComponent.version.noVersions')}
              message={t('AppComponent.version.noChannels.description')}
            />
          ))
        )
      }
      tableHead={() => (
        <tr>
          <TableHeader>Name</TableHeader>
          <TableHeader style={{ width: 160 }}>Date created</TableHeader>
          <TableHeader className="isNumber" style={{ width: 88 }}>
            Total builds
          </TableHeader>
          <TableHeader className="isNumber" style={{ width: 72 }}>
            Crashes
          </TableHeader>
          <TableHeader className="isNumber" style={{ width: 76 }}>
            Sessions
          </TableHeader>
          <TableHeader className="isSecondary" style={{ width: 168 }}>
            Author
          </TableHeader>
          <TableHeader className={styles.description} style={{ width: '30%' }}>
            Description
          </TableHeader>
          <TableHeader style={{ width: 48 }} />
        </tr>
      )}
      tableContent={() =>
        versions?.map((version) => (
          <VersionRow
            key={version.id}
            version={version}
            onDelete={canDelete && !version.is_default ? () => onDelete(version) : undefined}
          />
        ))
      }
    />
  )
}

function VersionRow({ version, onDelete }: { version: GameVersion; onDelete: (() => void) | undefined }) {
  const { isUKDateFormat } = usePreferredDateFormat()
  const { id, game_id: gameId, version_string: name, changelist } = version
  return (
    <tr className={styles.row}>
      <TableCell>
        <Link
          to={generatePath(versionPath, { gameId, versionId: id })}
          state={version}
          title={[name, id].filter(Boolean).join(' - ')}
          {...{ [CLICK_DATA_ATTRIBUTE]: CLICK_DATA_EVENTS.VERSIONS_VERSION_DETAIL }}
        >
          {name || id}
        </Link>
      </TableCell>
      <TableCell className={styles.quiet}>
        {formatPrefferedDateFormat({
          date: version.created_at,
          isUKFormat: isUKDateFormat,
          extraFormat: TIME_WITH_SECOND_FORMAT,
        })}
      </TableCell>
      <TableCell className="isNumber">{formatCount(version.total_builds)}</TableCell>
      <TableCell className="isNumber">{formatCount(version.total_crashes)}</TableCell>
      <TableCell className="isNumber">{formatCount(version.total_sessions)}</TableCell>
      <TableCell className={clsx('isSecondary', styles.quiet)}>{changelist?.author || '-'}</TableCell>
      <TableCell className={clsx(styles.description, styles.quiet)}>
        {changelist?.description || '-'}
      </TableCell>
      <TableCell>
        {onDelete && (
          <DropdownMenu
            className={styles.rowMenu}
            items={
              <DropdownItem onClick={onDelete}>
                <TrashCanIcon size={16} />
                {t('AppComponent.common.delete')}
              </DropdownItem>
            }
          />
        )}
      </TableCell>
    </tr>
  )
}

const titles: Partial<Record<ExtendedFetchErrors['load']['sign'], string>> = {
  FetchErrorNetwork: 'Cannot reach service',
  FetchErrorDecode: 'Service returns invalid data',
}

interface VersionListDefaultErrorScreenProps {
  error: ExtendedFetchErrors
  onClickRefresh(): void
}

function VersionListDefaultErrorScreen({ error, onClickRefresh }: VersionListDefaultErrorScreenProps) {
  if (ExtendedFetchErrorsHelper.isHTTPError(error)) {
    const { code, detail } = error.load.data
    return <FailedState title={code} message={errorDecoder(detail)} onRefresh={onClickRefresh} />
  }
  const title = titles[error.load.sign]
  return title ? (
    <FailedState title={title} onRefresh={onClickRefresh} />
  ) : (
    <FailedState title="Unknown Error" />
  )
}
