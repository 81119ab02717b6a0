import { useEffect, useEffectEvent } from 'react'

import type { Platform } from '../../shared/api/builds/records.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { getPlatformLabel, PlatformSymbol } from '../foundation/platforms/platforms.ts'
import { transformPlatformName } from '../foundation/vocabulary/constants.ts'
import { useChannelManagement } from '../page-shell/shared-state/channel-management.ts'
import { SelectInput } from '../widgets/app/select-input.tsx'
import styles from './launch-options.module.css'

/** Nobody starts a game on it. */
const EDITOR = 'windows-editor'

const labelOf = ({ name, architecture }: Platform): string =>
  getPlatformLabel(name, architecture).replace(name, transformPlatformName(name))

/** Platforms of one name are told apart by their architecture. */
function makeOptions(platforms: readonly Platform[]) {
  const ofLabel = Map.groupBy(platforms, labelOf)
  return platforms.map((platform) => {
    const label = labelOf(platform)
    const isAlone = ofLabel.get(label)?.length === 1
    const { id, name, architecture } = platform
    return { value: id, label: isAlone ? label : `${label} (${architecture})`, name }
  })
}

interface PlatformSelectProps {
  value: number | null
  onChange(platformId: number | null): void
}

export function PlatformSelect({ value, onChange }: PlatformSelectProps) {
  const { data, isFetching, error } = useChannelManagement().platforms
  const notify = useNotify()
  const tell = useEffectEvent(notify.failure)
  useEffect(() => {
    if (error) tell(error)
  }, [error])

  const options = makeOptions(data.filter(({ name }) => name !== EDITOR))
  return (
    <SelectInput
      label="Platform"
      required
      isLoading={isFetching}
      placeholder="Select platform"
      options={options}
      value={options.find((option) => option.value === value) ?? null}
      onChange={(option) => onChange(option && 'value' in option ? option.value : null)}
      formatOptionLabel={({ label, name }) => (
        <span className={styles.platform}>
          <PlatformSymbol platform={name} size={16} />
          {label}
        </span>
      )}
    />
  )
}
