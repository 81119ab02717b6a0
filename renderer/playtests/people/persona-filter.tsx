import { t } from '../../texts/texts.ts'
import { ChoiceMenu } from '../../widgets/screen/screen.ts'
import styles from './people.module.css'

interface PersonaFilterProps {
  /** Names of the personas. */
  personas: readonly string[]
  /** Empty for all personas. */
  chosen: string
  disabled: boolean
  onChoose(persona: string): void
}

export const PersonaFilter = ({ personas, chosen, disabled, onChoose }: PersonaFilterProps) => (
  <ChoiceMenu
    className={styles.personaFilter}
    itemClassName={styles.personaName}
    disabled={disabled}
    name={
      <>
        {t('playtestPage.filter.persona')}
        {chosen ? <span className={styles.chosen}>{chosen}</span> : 'All'}
      </>
    }
    options={[
      { value: '', label: t('playtestPage.filter.allPersona') },
      ...personas.map((name) => ({ value: name, label: name })),
    ]}
    value={chosen}
    onChoose={onChoose}
  />
)
