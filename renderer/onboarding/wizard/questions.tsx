/** The elements that the steps of the wizard share. */
import type { ReactNode } from 'react'

import { ChoiceTile, ChoiceTiles } from '../../widgets/screen/screen.ts'
import type { SetupGameOption } from '../plan/setup-form.ts'
import styles from './questions.module.css'

export const CardTitle = ({ title }: { title: string }) => <h1 className={styles.title}>{title}</h1>

export const SetupQuestion = ({ label, children }: { label: string; children: ReactNode }) => (
  <section className={styles.question}>
    <h2 className={styles.label}>{label}</h2>
    {children}
  </section>
)

interface CardMultiSelectProps<Value extends string> {
  label: string
  columns: number
  options: readonly SetupGameOption<Value>[]
  selectedOptions: readonly SetupGameOption<Value>[]
  onSelectOption(selected: SetupGameOption<Value>[]): void
}

/** The selected options are in the order in which the member has ticked them. */
export function CardMultiSelect<Value extends string>(props: CardMultiSelectProps<Value>) {
  const { label, columns, options, selectedOptions, onSelectOption } = props
  const isSelected = ({ value }: SetupGameOption) => selectedOptions.some((other) => other.value === value)
  const toggle = (option: SetupGameOption<Value>) => {
    const others = selectedOptions.filter(({ value }) => value !== option.value)
    onSelectOption(isSelected(option) ? others : [...others, option])
  }
  return (
    <SetupQuestion label={label}>
      <ChoiceTiles label={label} columns={columns}>
        {options.map((option) => (
          <ChoiceTile key={option.value} hasMark isChosen={isSelected(option)} onClick={() => toggle(option)}>
            {option.label}
          </ChoiceTile>
        ))}
      </ChoiceTiles>
    </SetupQuestion>
  )
}
