import type { ComponentProps, ComponentType, KeyboardEvent, ReactNode } from 'react'

import type { SelectGroup } from './select-options.ts'
import type { SelectState } from './use-select.ts'

export interface SelectChipProps<Option> {
  data: Option
  onRemove(): void
  children: ReactNode
}

/** What the select inputs of both kits take. */
export interface SelectControlProps<Option> extends SelectState<Option> {
  /** Of the text element. */
  inputId?: string
  'aria-label'?: string
  placeholder?: string
  autoFocus?: boolean
  disabled?: boolean
  isDisabled?: boolean
  isLoading?: boolean
  isClearable?: boolean
  isSearchable?: boolean
  /** Takes the marks at the end out of a creatable select. */
  isCreatableOptionsDisabled?: boolean
  formatOptionLabel?(option: Option, meta: { context: 'menu' | 'value' }): ReactNode
  formatGroupLabel?(group: SelectGroup<Option>): ReactNode
  noOptionsMessage?(question: { inputValue: string }): ReactNode
  /** Draws the chosen options of a multiple choice. */
  components?: { MultiValue?: ComponentType<SelectChipProps<Option>> }
  /** Called when the list is scrolled to its end. */
  loadMore?(): void
  /** Whether the menu closes when something else scrolls; a function is asked each time. */
  closeMenuOnScroll?: boolean | ((event: Event) => boolean)
  /** A key whose default it prevents does nothing in the select. */
  onKeyDown?(event: KeyboardEvent<HTMLInputElement>): void
  onFocus?: ComponentProps<'input'>['onFocus']
  onBlur?: ComponentProps<'input'>['onBlur']
  /**
   * These once said how the menu gets out of what cuts it off. It lies over the page now and turns where the window
   * ends, so they say nothing any more.
   */
  isMenuOptionFixed?: boolean
  isPortal?: boolean
  menuPlacement?: 'auto' | 'bottom' | 'top'
}
