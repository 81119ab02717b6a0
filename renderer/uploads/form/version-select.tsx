import { useAnswer } from '../../foundation/backend/backend.ts'
import { DEFAULT_DEBOUNCE_DELAY } from '../../foundation/helpers/helpers.ts'
import { useDebounceState } from '../../foundation/hooks/hooks.ts'
import { useVersionList } from '../../installation-orchestration/records/records.ts'
import { t } from '../../texts/texts.ts'
import { SelectInput } from '../../widgets/app/select-input.tsx'
import { findEmptyBuilds } from './upload-choice.ts'
import type { VersionOption } from './upload-choice.ts'

interface VersionSelectProps {
  namespace: string
  gameId: string
  /** Offers builds whose files are on their way, too. */
  withUploading: boolean
  value: VersionOption | null
  onChange(version: VersionOption | null): void
}

export function VersionSelect({ namespace, gameId, withUploading, value, onChange }: VersionSelectProps) {
  const [search, setSearch] = useDebounceState('', DEFAULT_DEBOUNCE_DELAY)
  const question = { namespace, gameId, offset: 0, limit: 20, additionalParams: { search } }
  const { data, buildStatus, isFetching, fetchNext } = useAnswer(useVersionList(), question)
  return (
    <SelectInput<VersionOption>
      label={t('AppComponent.uploadModal.version.existing.label')}
      placeholder={t('AppComponent.uploadModal.input.version.placeholder')}
      isLoading={isFetching}
      options={(data?.data ?? []).map((version) => ({
        value: version.id,
        label: version.version_string,
        builds: findEmptyBuilds(version, buildStatus, { withUploading }),
      }))}
      onInputChange={setSearch}
      loadMore={() => void fetchNext(question)}
      value={value}
      onChange={(option) => onChange(option as VersionOption | null)}
    />
  )
}
