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

/** Single options and groups of them, in any order. */
export type SelectChoices<Option> = readonly (Option | SelectGroup<Option>)[]

const LOAD_MORE = 'load more'

/** Drawn as a loading row, which cannot be chosen. */
export const LoadMoreOption = { label: LOAD_MORE, value: LOAD_MORE }

export const isLoadMore = ({ label }: SelectOption): boolean => label === LOAD_MORE

export const defaultSelectOptionValue = [{ label: '', value: '' }]

export const isGroup = <Option>(choice: Option | SelectGroup<Option>): choice is SelectGroup<Option> =>
  typeof choice === 'object' && choice !== null && 'options' in choice && Array.isArray(choice.options)

/** Options are made again at every drawing, so their values tell which is which. */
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
  /** Null shows all: the owner has filtered them. */
  filter?: OptionFilter<Option> | null | undefined
  /** Not offered again. */
  taken: readonly Option[]
}

/** What the list offers for a text. Groups without an option in it are left out; a loading row always stays. */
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

/** What a member may add: a text that is neither offered nor chosen yet. */
export function isNewText(text: string, known: readonly SelectOption[]): boolean {
  const wanted = text.trim().toLowerCase()
  return wanted !== '' && !known.some(({ label }) => textOf(label).toLowerCase() === wanted)
}

/**
 * The row that a typed text means: the one of that very name, or else the first with all its words. -1 while the rows
 * are those of an older text. A label that is drawn tells nothing, and counts.
 */
export function findMeant(text: string, rows: readonly SelectOption[]): number {
  const wanted = text.trim().toLowerCase()
  const names = rows.map(({ label }) => (isValidElement(label) ? null : textOf(label).trim().toLowerCase()))
  const same = names.indexOf(wanted)
  if (same >= 0) return same
  const words = wanted.split(/\s+/)
  return rows.findIndex(({ value }, index) => {
    const name = names[index] ?? null
    // An address from outside stands for itself.
    return name === null || value === text.trim() || words.every((word) => name.includes(word))
  })
}
