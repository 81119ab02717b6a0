/*
 * Offers versions of a game that match a typed text, none of them from before a start time. That
 * time is the created_at of the version in gameVersionId or, without one, of the first affected
 * version. The search waits until this lookup ends, and its pages then grow the option list as the
 * dropdown asks for more.
 */
import { useState } from 'react'
import { useParams } from 'react-router'

import { useAnswer } from '../../foundation/backend/backend.ts'
import { useAffectedVersionList } from '../../page-shell/data/replies/crashes.ts'
import { useGameVersion } from '../../page-shell/data/replies/versions.ts'
import { useGrowingVersionList } from '../../page-shell/data/versions.ts'
import { SearchableDropdown } from '../../widgets/screen/screen.ts'

export interface ResolvedVersionOption {
  label: string
  value: string
}

interface GameVersionSearchableDropdownProps {
  namespace: string
  issueId: string
  /** The version in which the issue was found. By default, the first version that the issue affects. */
  gameVersionId?: string | undefined
  onSelectVersion(version: ResolvedVersionOption | null): void
}

/** Searches for the version in which an issue is fixed. Versions from before the issue are left out. */
export function GameVersionSearchableDropdown(props: GameVersionSearchableDropdownProps) {
  const { namespace, issueId, gameVersionId, onSelectVersion } = props
  const { gameId = '' } = useParams()
  const [search, setSearch] = useState('')
  const ofGame = { namespace, gameId }
  // Only one of the two lookups has something to ask: without gameVersionId this question is
  // falsy, and with it the list of affected versions is disabled.
  const known = useAnswer(useGameVersion(), gameVersionId && { ...ofGame, gameVersionId })
  const affected = useAffectedVersionList({ ...ofGame, issueId, enabled: !gameVersionId })
  const startTime = (gameVersionId ? known.data : affected.rows[0])?.created_at
  const isLookingBack = known.isFetching || affected.isFetching

  // If no start time was found, startTime is left out and the search covers versions of any age.
  const question = {
    ...ofGame,
    limit: 20,
    offset: 0,
    additionalParams: { search, ...(startTime && { startTime }) },
  }
  // Searching before the start time is known would show versions that are too old.
  const versions = useAnswer(useGrowingVersionList(), search === '' || isLookingBack ? null : question)
  return (
    <SearchableDropdown<ResolvedVersionOption>
      options={
        search === ''
          ? []
          : (versions.data?.data.map(({ id, version_string: label }) => ({ label, value: id })) ?? [])
      }
      hasNextPage={(versions.data?.paging.next ?? '') !== ''}
      isLoading={versions.isFetching}
      isSearchInputLoading={isLookingBack}
      onSearch={setSearch}
      onFetchItemList={() => void versions.fetchNext(question)}
      onSelectValue={(version) => {
        // An empty search also empties the options.
        setSearch('')
        onSelectVersion(version)
      }}
    />
  )
}
