import { cutLongText } from '../foundation/helpers/helpers.ts'
import { ChoiceMenu } from '../widgets/screen/screen.ts'
import type { Choice } from '../widgets/screen/screen.ts'
import styles from './narrowing-menu.module.css'

interface NarrowingMenuProps<Value extends string> {
  /** Of the entry that leaves the list whole. */
  all: string
  /** Empty while everything is listed. */
  value: Value | ''
  options: readonly Choice<Value>[]
  onChoose(value: Value | ''): void
}

/** Keeps one kind of rows in the list. What it keeps is told in blue. */
export function NarrowingMenu<Value extends string>({
  all,
  value,
  options,
  onChoose,
}: NarrowingMenuProps<Value>) {
  const chosen = options.find((option) => option.value === value)?.label ?? value
  return (
    <ChoiceMenu<Value | ''>
      className={styles.menu}
      name={value ? <span className={styles.chosen}>{cutLongText(chosen)}</span> : all}
      value={value}
      options={[{ value: '', label: all }, ...options]}
      onChoose={onChoose}
    />
  )
}
