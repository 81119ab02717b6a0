/** Rows that several tabs of the settings use. They are stateless. */
import type { ReactNode } from 'react'

import { RadioButton, RadioGroup, SettingRow, Switch } from '../widgets/screen/screen.ts'
import styles from './settings.module.css'

interface SwitchRowProps {
  title: string
  description?: ReactNode
  isOn: boolean
  onChange(isOn: boolean): unknown
}

/** A setting that is on or off. Its title is a whole sentence. */
export const SwitchRow = ({ title, description, isOn, onChange }: SwitchRowProps) => (
  <SettingRow
    title={<span className={styles.sentence}>{title}</span>}
    description={description}
    control={<Switch aria-label={title} checked={isOn} onChange={() => void onChange(!isOn)} />}
  />
)

interface ChoicesProps<Value> {
  name: string
  options: readonly { value: Value; label: string }[]
  chosen: Value
  onChoose(value: Value): unknown
}

export const Choices = <Value extends string>({ name, options, chosen, onChoose }: ChoicesProps<Value>) => (
  <RadioGroup isColumn name={name}>
    {options.map(({ value, label }) => (
      <RadioButton
        key={value}
        label={<span className={styles.asWritten}>{label}</span>}
        checked={value === chosen}
        onChange={() => void onChoose(value)}
      />
    ))}
  </RadioGroup>
)
