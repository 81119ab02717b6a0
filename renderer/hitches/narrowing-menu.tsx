import { cutLongText } from '../foundation/helpers/helpers.ts'
import { ChoiceMenu } from '../widgets/screen/screen.ts'
import type { Choice } from '../widgets/screen/screen.ts'
import styles from './narrowing-menu.module.css'

interface NarrowingMenuProps<Value extends string> {
  /** The label of the option that shows all rows. */
  all: string
  /** Empty if all rows are shown. */
  value: Value | ''
  options: readonly Choice<Value>[]
  onChoose(value: Value | ''): void
}

/** A menu that filters a list by one value. An active filter is highlighted in blue. */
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
