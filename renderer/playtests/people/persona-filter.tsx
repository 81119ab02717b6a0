import { useState } from 'react'

import { t } from '../../texts/texts.ts'
import { Dropdown, DropdownContent, DropdownItem } from '../../widgets/app/dropdown.tsx'
import styles from './people.module.css'

interface PersonaFilterProps {
  /** Their names. */
  personas: readonly string[]
  /** Empty for all. */
  chosen: string
  disabled: boolean
  onChoose(persona: string): void
}

export function PersonaFilter({ personas, chosen, disabled, onChoose }: PersonaFilterProps) {
  const [isOpen, setIsOpen] = useState(false)
  const everybody = t('playtestPage.filter.allPersona')
  const choices = [{ value: '', label: everybody }, ...personas.map((name) => ({ value: name, label: name }))]
  return (
    <Dropdown
      withBorder
      className={styles.personaFilter}
      disabled={disabled}
      isOpen={isOpen}
      toggle={() => setIsOpen(!isOpen)}
      dropdownToggle={
        <>
          {t('playtestPage.filter.persona')}
          {chosen ? <span className={styles.chosen}>{chosen}</span> : 'All'}
        </>
      }
      dropdownContent={
        <DropdownContent>
          {choices.map(({ value, label }) => (
            <DropdownItem
              key={value}
              className={styles.personaName}
              isSelected={value === chosen}
              onClick={() => {
                setIsOpen(false)
                onChoose(value)
              }}
            >
              {label}
            </DropdownItem>
          ))}
        </DropdownContent>
      }
    />
  )
}
