import type { GameVersion } from '../../../shared/api/versions/records.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import { DEFAULT_DEBOUNCE_DELAY } from '../../foundation/helpers/helpers.ts'
import { useDebounceState } from '../../foundation/hooks/hooks.ts'
import { useGrowingVersionList } from '../../page-shell/data/versions.ts'
import { t } from '../../texts/texts.ts'
import { SelectInput } from '../../widgets/app/select-input.tsx'

export interface VersionOption {
  value: string
  label: string
  builds?: GameVersion['builds']
}

interface VersionSelectProps {
  namespace: string
  gameId: string
  platformId: number
  value: VersionOption | null
  onChange(version: VersionOption | null): void
}

/** The versions that have builds for the platform. The backend searches them. */
export function VersionSelect({ namespace, gameId, platformId, value, onChange }: VersionSelectProps) {
  const [search, setSearch] = useDebounceState('', DEFAULT_DEBOUNCE_DELAY)
  const question = {
    namespace,
    gameId,
    limit: 20,
    offset: 0,
    additionalParams: { search, platformIds: new Set([platformId]) },
  }
  const { data, isFetching, fetchNext } = useAnswer(useGrowingVersionList(), question)
  return (
    <SelectInput<VersionOption>
      label={t('AppComponent.changeHeadTrack.version')}
      required
      isLoading={isFetching}
      placeholder={t('AppComponent.changeHeadTrack.input.version.placeholder')}
      options={(data?.data ?? []).map(({ id, version_string, builds }) => ({
        value: id,
        label: version_string,
        builds,
      }))}
      filterOption={null}
      onInputChange={setSearch}
      loadMore={() => void fetchNext(question)}
      value={value}
      onChange={(option) => onChange(option as VersionOption | null)}
    />
  )
}
