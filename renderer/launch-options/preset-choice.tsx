import { AppIcon, GlobeIcon } from '../icons/core/core-icons.ts'
import { t } from '../texts/texts.ts'
import { ChoiceTile, ChoiceTiles, LoadingState } from '../widgets/screen/screen.ts'
import { ArgumentText } from './argument-text.tsx'
import styles from './launch-options.module.css'
import type { Preset } from './presets.ts'

/** An icon that shows whether a preset is shared. */
export const PresetMark = ({ id }: Pick<Preset, 'id'>) =>
  id ? (
    <span className={styles.mark} title={t('AppComponent.setLaunchArgument.tooltip.publicType')}>
      <GlobeIcon size={16} />
    </span>
  ) : (
    <span className={styles.mark} title={t('AppComponent.setLaunchArgument.tooltip.privateType')}>
      <AppIcon size={16} color="currentColor" />
    </span>
  )

interface PresetChoiceProps {
  presets: readonly Preset[]
  isLoading: boolean
  chosen: Preset | null
  onChoose(preset: Preset): void
}

const isSame = (one: Preset, other: Preset | null): boolean =>
  one.id === other?.id && one.label === other?.label

export const PresetChoice = ({ presets, isLoading, chosen, onChoose }: PresetChoiceProps) =>
  isLoading ? (
    <LoadingState />
  ) : (
    <ChoiceTiles isSingle columns={1} label="Launch arguments">
      {presets.map((preset) => (
        <ChoiceTile
          key={preset.id ?? preset.label}
          hasMark
          icon={<PresetMark {...preset} />}
          description={
            <span className={styles.code}>
              <ArgumentText>{preset.argument}</ArgumentText>
            </span>
          }
          isChosen={isSame(preset, chosen)}
          onClick={() => onChoose(preset)}
        >
          {preset.label}
        </ChoiceTile>
      ))}
    </ChoiceTiles>
  )
