import { t } from '../../../texts/texts.ts'
import { FailedState, LoadingState, NameInput } from '../../../widgets/screen/screen.ts'
import { LONGEST_GAME_NAME, nameOfGame } from '../../plan/setup-form.ts'
import type { SetupGameOption } from '../../plan/setup-form.ts'
import { CardMultiSelect, CardTitle, SetupQuestion } from '../questions.tsx'
import styles from '../questions.module.css'
import type { StepProps } from './step-props.ts'

export function GameSettingsStep({ state, setState, platforms }: StepProps) {
  const { gameName, platformList } = state
  // Members cannot type more, but a set-up that was saved elsewhere may have a longer name.
  const isTooLong = nameOfGame(state).length > LONGEST_GAME_NAME
  return (
    <>
      <CardTitle title={t('setupGameWizard.game.settings.title')} />
      <div className={styles.field}>
        <NameInput
          label={t('setupGameWizard.game.settings.gameName.label')}
          placeholder={t('setupGameWizard.game.settings.enterGameName.placeholder')}
          maxLength={LONGEST_GAME_NAME}
          value={gameName}
          onChange={(name) => setState({ gameName: name })}
          error={isTooLong && `A game's name has at most ${LONGEST_GAME_NAME} characters.`}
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
  // A platform that the studio no longer has can still be unticked.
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
    <SetupQuestion label={label}>
      {error && !isFetching ? (
        <FailedState error={error.error} label="Platforms" onRefresh={readAgain} />
      ) : (
        <LoadingState />
      )}
    </SetupQuestion>
  )
}
