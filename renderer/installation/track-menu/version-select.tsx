import type { GameVersion } from '../../../shared/api/versions/records.ts'
import { useGrowingVersionList } from '../../page-shell/data/versions.ts'
import { useVersionSearch } from '../../page-shell/hooks/version-search.ts'
import { t } from '../../texts/texts.ts'
import { SelectInput } from '../../widgets/screen/screen.ts'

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

/** Chooses a version that has builds for the platform. Typing searches in the backend. */
export function VersionSelect({ namespace, gameId, platformId, value, onChange }: VersionSelectProps) {
  const versions = { namespace, gameId, platformIds: new Set([platformId]) }
  const { list, field } = useVersionSearch(useGrowingVersionList(), versions)
  return (
    <SelectInput<VersionOption>
      {...field}
      label={t('AppComponent.changeHeadTrack.version')}
      required
      placeholder={t('AppComponent.changeHeadTrack.input.version.placeholder')}
      options={(list.data?.data ?? []).map(({ id, version_string, builds }) => ({
        value: id,
        label: version_string,
        builds,
      }))}
      value={value}
      onChange={(option) => onChange(option as VersionOption | null)}
    />
  )
}
