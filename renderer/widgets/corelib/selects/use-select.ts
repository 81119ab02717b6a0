import { useState } from 'react'

import { hideTooltips } from '../../../foundation/overlay/overlay.ts'
import { findMeant, isGroup, isLoadMore, isNewText, isSameOption, offerOptions } from './select-options.ts'
import type { OptionFilter, SelectChoices, SelectGroup, SelectOption } from './select-options.ts'
import { useOptionPicker } from './use-option-picker.ts'

export type SelectAction = 'select-option' | 'create-option' | 'remove-value' | 'clear'
export type SelectTextAction = 'input-change' | 'set-value' | 'input-blur'

/** One option or null, or a list of options with `isMultiSelect`. */
type Chosen<Option> = Option | readonly Option[] | null

export interface SelectState<Option> {
  options?: SelectChoices<Option>
  /** Without it, the select stores the choice itself. */
  value?: Chosen<Option> | undefined
  defaultValue?: Chosen<Option> | undefined
  onChange?(value: Chosen<Option>, meta: { action: SelectAction }): void
  isMultiSelect?: boolean
  /** Lets members type values that are not in the list. */
  creatableSelect?: boolean
  /** Without it, the select stores the typed text itself. */
  inputValue?: string
  onInputChange?(text: string, meta: { action: SelectTextAction }): void
  /** Null always shows all options, whatever is typed. */
  filterOption?: OptionFilter<Option> | null
  isOptionDisabled?(option: Option): boolean
  closeMenuOnSelect?: boolean
  /** Forces the menu to be open or closed, like `isMenuOpen`. */
  menuIsOpen?: boolean
  isMenuOpen?: boolean
}

const toList = <Option>(value: Chosen<Option> | undefined): readonly Option[] => {
  if (value === null || value === undefined) return []
  return Array.isArray(value) ? value : [value as Option]
}

/** The state of a select: its chosen and offered options, and how each action changes them. */
export function useSelect<Option extends SelectOption>(props: SelectState<Option>) {
  const { options: choices = [], isMultiSelect = false, creatableSelect = false } = props
  const [ownChosen, setOwnChosen] = useState(() => toList(props.defaultValue))
  const [ownText, setOwnText] = useState('')
  const chosen = props.value === undefined ? ownChosen : toList(props.value)
  const text = props.inputValue ?? ownText

  const groups = offerOptions({
    choices,
    text,
    filter: props.filterOption,
    taken: isMultiSelect ? chosen : [],
  })
  const all = choices.flatMap((choice) => (isGroup(choice) ? choice.options : [choice]))
  const created =
    creatableSelect && isNewText(text, [...all, ...chosen])
      ? ({ label: text.trim(), value: text.trim() } as Option)
      : null
  const offered: SelectGroup<Option>[] = created ? [...groups, { options: [created] }] : groups
  const rows = offered.flatMap(({ options }) => options).filter((option) => !isLoadMore(option))

  function changeText(next: string, action: SelectTextAction) {
    if (next === text) return
    setOwnText(next)
    props.onInputChange?.(next, { action })
  }

  function change(next: readonly Option[], action: SelectAction) {
    hideTooltips()
    setOwnChosen(next)
    props.onChange?.(isMultiSelect ? next : (next[0] ?? null), { action })
  }

  function pick(option: Option) {
    const isNew = option === rows.at(-1) && created !== null
    changeText('', 'set-value')
    change(isMultiSelect ? [...chosen, option] : [option], isNew ? 'create-option' : 'select-option')
  }

  const firstChosen = rows.findIndex((option) => chosen.some((other) => isSameOption(option, other)))
  const meant = text === '' ? -1 : findMeant(text, created ? rows.slice(0, -1) : rows)
  const picker = useOptionPicker({
    options: rows,
    text,
    isDisabled: props.isOptionDisabled,
    onPick: pick,
    ...(text === ''
      ? { firstMarked: Math.max(0, firstChosen) }
      : { meant: props.filterOption === null ? meant : Math.max(0, meant) }),
    staysOpen: props.closeMenuOnSelect === false,
    isOpen: props.isMenuOpen ?? props.menuIsOpen,
  })

  return {
    picker,
    text,
    chosen,
    offered,
    rows,
    created,
    changeText,
    isChosen: (option: Option) => chosen.some((other) => isSameOption(option, other)),
    remove: (option: Option) =>
      change(
        chosen.filter((other) => other !== option),
        'remove-value',
      ),
    clear() {
      changeText('', 'set-value')
      change([], 'clear')
    },
  }
}

export type Select<Option extends SelectOption> = ReturnType<typeof useSelect<Option>>
