import { useVersionList } from '../../installation-orchestration/cache/cache.ts'
import { useVersionSearch } from '../../page-shell/hooks/version-search.ts'
import { t } from '../../texts/texts.ts'
import { SelectInput } from '../../widgets/screen/screen.ts'
import { findEmptyBuilds } from './upload-choice.ts'
import type { UploadVersionOption } from './upload-choice.ts'

interface VersionSelectProps {
  namespace: string
  gameId: string
  value: UploadVersionOption | null
  onChange(version: UploadVersionOption | null): void
}

export function UploadVersionSelect({ namespace, gameId, value, onChange }: VersionSelectProps) {
  const { list, field } = useVersionSearch(useVersionList(), { namespace, gameId })
  return (
    <SelectInput<UploadVersionOption>
      {...field}
      label={t('AppComponent.uploadModal.version.existing.label')}
      placeholder={t('AppComponent.uploadModal.input.version.placeholder')}
      options={(list.data?.data ?? []).map((version) => ({
        value: version.id,
        label: version.version_string,
        builds: findEmptyBuilds(version, list.buildStatus),
      }))}
      value={value}
      onChange={(option) => onChange(option as UploadVersionOption | null)}
    />
  )
}
