import { useId } from 'react'

import { AppIcon, GlobeIcon } from '../icons/core/core-icons.ts'
import { t } from '../texts/texts.ts'
import { ChoiceTile, ChoiceTiles, CorelibTooltip } from '../widgets/screen/screen.ts'
import styles from './launch-options.module.css'

interface PresetTypesProps {
  isShared: boolean
  /** Only some members may create shared presets. */
  canShare: boolean
  /** Undefined for an existing preset, whose type can't change. */
  onChange: ((isShared: boolean) => void) | undefined
}

const types = [
  {
    isShared: false,
    Icon: AppIcon,
    name: t('AppComponent.launchArgumentsDialog.option.local'),
    facts: [
      t('AppComponent.launchArgumentsDialog.option.local.tooltip.1'),
      t('AppComponent.launchArgumentsDialog.option.local.tooltip.2'),
    ],
  },
  {
    isShared: true,
    Icon: GlobeIcon,
    name: t('AppComponent.launchArgumentsDialog.option.global'),
    facts: [
      t('AppComponent.launchArgumentsDialog.option.global.tooltip.1'),
      t('AppComponent.launchArgumentsDialog.option.global.tooltip.2'),
    ],
  },
]

/** Chooses between a preset for this machine and one for all members. */
export function PresetTypes({ isShared, canShare, onChange }: PresetTypesProps) {
  const tooltipId = useId()
  const shown = types.filter((type) => !type.isShared || canShare || !onChange)
  return (
    <ChoiceTiles isSingle columns={2} label={t('AppComponent.launchArgumentsDialog.option.label')}>
      {shown.map(({ Icon, name, facts, ...type }) => (
        <CorelibTooltip
          key={name}
          id={`${tooltipId}-${name}`}
          parentClassName={styles.type}
          content={
            <ul className={styles.facts}>
              {facts.map((fact) => (
                <li key={fact}>{fact}</li>
              ))}
            </ul>
          }
        >
          <ChoiceTile
            hasMark
            icon={<Icon size={16} color="currentColor" />}
            isChosen={type.isShared === isShared}
            disabled={!onChange}
            onClick={() => onChange?.(type.isShared)}
          >
            {name}
          </ChoiceTile>
        </CorelibTooltip>
      ))}
    </ChoiceTiles>
  )
}
