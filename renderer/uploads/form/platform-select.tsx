import { getPlatformLabel, usePlatformHelper } from '../../foundation/platforms/platforms.ts'
import { t } from '../../texts/texts.ts'
import { SelectInput } from '../../widgets/screen/screen.ts'
import type { PlatformPair } from '../engine/platform-hints.ts'
import styles from './upload-form.module.css'

interface PlatformSelectProps {
  pairs: readonly PlatformPair[]
  value: PlatformPair | null
  onChange(pair: PlatformPair | null): void
}

const toOption = (pair: PlatformPair) => ({
  pair,
  value: String(pair.platform.id),
  label: getPlatformLabel(pair.hint.platform, pair.platform.architecture),
})

/** Offers the platforms for which the folder contains an executable. */
export function PlatformSelect({ pairs, value, onChange }: PlatformSelectProps) {
  const { getPlatformName } = usePlatformHelper()
  return (
    <SelectInput
      label={
        <>
          {t('AppComponent.overview.uploadModal.label.platform')}
          <span className={styles.required}>*</span>
        </>
      }
      placeholder={t('AppComponent.overview.uploadModal.label.platform.placeholder')}
      options={pairs.map(toOption).toSorted((a, b) => (a.label < b.label ? -1 : 1))}
      value={value && toOption(value)}
      formatOptionLabel={({ label, pair: { hint } }) =>
        label.replace(hint.platform, getPlatformName(hint.platform))
      }
      onChange={(option) => onChange((option as ReturnType<typeof toOption> | null)?.pair ?? null)}
    />
  )
}
