import { useEffect, useEffectEvent } from 'react'

import type { Platform } from '../../shared/api/builds/records.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { labelPlatforms, PlatformSymbol } from '../foundation/platforms/platforms.ts'
import { usePlatforms } from '../page-shell/shared-state/platforms.ts'
import { SelectInput } from '../widgets/screen/screen.ts'
import styles from './launch-options.module.css'

/** The platform of the editor, with which no game can be started. */
const EDITOR = 'windows-editor'

interface PlatformSelectProps {
  value: number | null
  onChange(platformId: number | null): void
  disabled?: boolean
}

/** The platforms for games, in display order. */
const playable = (platforms: readonly Platform[]): Platform[] =>
  platforms
    .filter(({ name }) => name !== EDITOR)
    .toSorted((a, b) => a.name.toLowerCase().localeCompare(b.name.toLowerCase()))

/** Whether the select field offers this platform. A stored preset may have another one. */
export function useIsOffered(platformId: number | null): boolean {
  const { data } = usePlatforms()
  return playable(data).some(({ id }) => id === platformId)
}

export function StudioPlatformSelect({ value, onChange, disabled = false }: PlatformSelectProps) {
  const { data, isFetching, error } = usePlatforms()
  const notify = useNotify()
  const tell = useEffectEvent(notify.failure)
  useEffect(() => {
    if (error) tell(error)
  }, [error])

  const offered = playable(data)
  const labels = labelPlatforms(offered)
  const options = offered.map(({ id, name }) => ({ value: id, label: labels.get(id), name }))
  return (
    <SelectInput
      label="Platform"
      required
      disabled={disabled}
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
