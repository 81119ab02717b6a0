import { useState } from 'react'

import { useAnswer } from '../../foundation/backend/backend.ts'
import { useAffectedVersionList } from '../../page-shell/data/replies/crashes.ts'
import { useGameVersion } from '../../page-shell/data/replies/versions.ts'
import { t } from '../../texts/texts.ts'
import {
  Dropdown,
  DropdownChoice,
  DropdownContent,
  DropdownLabel,
  LoadingState,
  SearchBar,
} from '../../widgets/screen/screen.ts'
import { useIssueQuery } from './issue-query.ts'
import styles from './issue.module.css'
import { ListEnd } from './list-end.tsx'

interface OfIssue {
  namespace: string
  gameId: string
  issueId: string
}

const allVersions = () => t('common.allVersion')

/** Filters the issue's crashes by version. */
export function VersionAffectedDropdown(asked: OfIssue) {
  const { versionId, change } = useIssueQuery()
  const [isOpen, setIsOpen] = useState(false)
  const versions = useAffectedVersionList(asked)
  const listed = versions.rows.find(({ id }) => id === versionId)
  const { namespace, gameId } = asked
  const single = useAnswer(
    useGameVersion(),
    versionId && !listed ? { namespace, gameId, gameVersionId: versionId } : null,
  )
  const name = (listed ?? single.data)?.version_string
  // Shows the version's name. The id is only shown if the name can't be loaded.
  const shown = name ?? (single.isFetching ? t('table.loadingData') : versionId)

  /** Also clears the filters for dates and platform, which may not apply to the other version. */
  function choose(chosen: string) {
    setIsOpen(false)
    if (chosen === versionId) return
    change({ versionId: chosen, startTime: '', endTime: '', ...(chosen && { platform: '' }) })
  }
  return (
    <Dropdown
      withBorder
      isOpen={isOpen}
      toggle={() => setIsOpen(!isOpen)}
      isLoading={single.isFetching}
      dropdownToggle={versionId ? <span className={styles.narrows}>{shown}</span> : allVersions()}
      dropdownContent={<Versions asked={asked} chosen={versionId} onChoose={choose} />}
    />
  )
}

interface VersionsProps {
  asked: OfIssue
  chosen: string
  onChoose(versionId: string): void
}

function Versions({ asked, chosen, onChoose }: VersionsProps) {
  const [search, setSearch] = useState('')
  const versions = useAffectedVersionList({ ...asked, ...(search && { search }) })
  const isWaiting = versions.isFetching && versions.rows.length === 0
  const label = t('versionAffectedDropdown.affectedVersion')
  return (
    <DropdownContent className={styles.versions}>
      <SearchBar placeholder={t('versionAffectedDropdown.searchVersion')} onSubmit={setSearch} />
      <DropdownChoice isSelected={!chosen} onClick={() => onChoose('')}>
        {allVersions()}
      </DropdownChoice>
      <DropdownLabel label={label} />
      {versions.rows.map(({ id, version_string: name }) => (
        <DropdownChoice key={id} isSelected={id === chosen} onClick={() => onChoose(id)}>
          {name}
        </DropdownChoice>
      ))}
      {isWaiting ? <LoadingState /> : <ListEnd list={versions} label={t('data.label.affectedVersion')} />}
    </DropdownContent>
  )
}
