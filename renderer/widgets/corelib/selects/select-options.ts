import { isValidElement } from 'react'
import type { ReactNode } from 'react'

import { textOf } from '../texts/text-of.ts'

export interface SelectOption {
  label?: ReactNode
  value?: unknown
}

export interface SelectGroup<Option> {
  label?: ReactNode
  options: readonly Option[]
}

/** Options and groups of options, in any order. */
export type SelectChoices<Option> = readonly (Option | SelectGroup<Option>)[]

const LOAD_MORE = 'load more'

/** Rendered as a row with loading dots, which cannot be chosen. */
export const LoadMoreOption = { label: LOAD_MORE, value: LOAD_MORE }

export const isLoadMore = ({ label }: SelectOption): boolean => label === LOAD_MORE

export const defaultSelectOptionValue = [{ label: '', value: '' }]

export const isGroup = <Option>(choice: Option | SelectGroup<Option>): choice is SelectGroup<Option> =>
  typeof choice === 'object' && choice !== null && 'options' in choice && Array.isArray(choice.options)

/** Compares the values, because many owners create new option objects in every render. */
export const isSameOption = (one: SelectOption, other: SelectOption): boolean =>
  one === other || (one.value === other.value && (one.value !== undefined || one.label === other.label))

export type OptionFilter<Option> = (
  option: { label: string; value: string; data: Option },
  text: string,
) => boolean

const holdsText = ({ label }: { label: string }, text: string): boolean =>
  label.toLowerCase().includes(text.trim().toLowerCase())

interface Question<Option> {
  choices: SelectChoices<Option>
  text: string
  /** Null shows all options, because the owner has already filtered them. */
  filter?: OptionFilter<Option> | null | undefined
  /** The options that are already chosen, and not offered again. */
  taken: readonly Option[]
}

/** The options to show for a text. Groups without a matching option are left out. The loading row always stays. */
export function offerOptions<Option extends SelectOption>(question: Question<Option>): SelectGroup<Option>[] {
  const { choices, text, filter = holdsText, taken } = question
  const isOffered = (option: Option) =>
    isLoadMore(option) ||
    (!taken.some((other) => isSameOption(option, other)) &&
      (filter?.({ label: textOf(option.label), value: String(option.value), data: option }, text) ?? true))
  return choices
    .map((choice) => (isGroup(choice) ? choice : { options: [choice] }))
    .map((group) => ({ ...group, options: group.options.filter(isOffered) }))
    .filter(({ options }) => options.length > 0)
}

/** Whether the member can add the text as a new option: it must be neither offered nor chosen already. */
export function isNewText(text: string, known: readonly SelectOption[]): boolean {
  const wanted = text.trim().toLowerCase()
  return wanted !== '' && !known.some(({ label }) => textOf(label).toLowerCase() === wanted)
}

/**
 * The index of the row that Enter chooses for the typed text: the one with exactly this name, or else the first that
 * contains all its words. -1 when there is none, because the rows still belong to an older text. A label that is an
 * element cannot be compared, and always matches.
 */
export function findMeant(text: string, rows: readonly SelectOption[]): number {
  const wanted = text.trim().toLowerCase()
  const names = rows.map(({ label }) => (isValidElement(label) ? null : textOf(label).trim().toLowerCase()))
  const same = names.indexOf(wanted)
  if (same >= 0) return same
  const words = wanted.split(/\s+/)
  return rows.findIndex(({ value }, index) => {
    const name = names[index] ?? null
    // A text that equals the value also matches, such as the email address of somebody outside the studio.
    return name === null || value === text.trim() || words.every((word) => name.includes(word))
  })
}
