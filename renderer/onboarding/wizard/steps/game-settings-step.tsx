import { t } from '../../../texts/texts.ts'
import { FailedState, LoadingState, NameInput } from '../../../widgets/screen/screen.ts'
import type { SetupGameOption } from '../../plan/setup-form.ts'
import { CardMultiSelect, CardTitle, Question } from '../questions.tsx'
import styles from '../questions.module.css'
import type { StepProps } from './step-props.ts'

const LONGEST_NAME = 50

export function GameSettingsStep({ state, setState, platforms }: StepProps) {
  const { gameName, platformList } = state
  return (
    <>
      <CardTitle title={t('setupGameWizard.game.settings.title')} />
      <div className={styles.field}>
        <NameInput
          label={t('setupGameWizard.game.settings.gameName.label')}
          placeholder={t('setupGameWizard.game.settings.enterGameName.placeholder')}
          maxLength={LONGEST_NAME}
          value={gameName}
          onChange={(name) => setState({ gameName: name })}
        />
      </div>
      <Platforms
        platforms={platforms}
        selected={platformList}
        onSelect={(selected) => setState({ platformList: selected })}
      />
    </>
  )
}

interface PlatformsProps {
  platforms: StepProps['platforms']
  selected: readonly SetupGameOption[]
  onSelect(selected: SetupGameOption[]): void
}

function Platforms({ platforms, selected, onSelect }: PlatformsProps) {
  const { options, error, isFetching, readAgain } = platforms
  const label = t('setupGameWizard.game.settings.targetPlatforms.label')
  // One that the studio has no more can be taken off.
  const gone = selected.filter(({ value }) => !options.some((option) => option.value === value))
  if (options.length > 0) {
    return (
      <CardMultiSelect
        label={label}
        columns={3}
        options={[...options, ...gone]}
        selectedOptions={selected}
        onSelectOption={onSelect}
      />
    )
  }
  return (
    <Question label={label}>
      {error && !isFetching ? (
        <FailedState error={error.error} label="Platforms" onRefresh={readAgain} />
      ) : (
        <LoadingState />
      )}
    </Question>
  )
}
