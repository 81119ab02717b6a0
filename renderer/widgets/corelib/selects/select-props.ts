import type { ComponentProps, ComponentType, KeyboardEvent, ReactNode } from 'react'

import type { SelectGroup } from './select-options.ts'
import type { SelectState } from './use-select.ts'

export interface SelectChipProps<Option> {
  data: Option
  onRemove(): void
  children: ReactNode
}

/** The props that the selects of both kits share. */
export interface SelectControlProps<Option> extends SelectState<Option> {
  /** The id of the `<input>`. */
  inputId?: string
  'aria-label'?: string
  placeholder?: string
  autoFocus?: boolean
  disabled?: boolean
  isDisabled?: boolean
  isLoading?: boolean
  isClearable?: boolean
  isSearchable?: boolean
  /** Removes the icons at the end of a creatable select. */
  isCreatableOptionsDisabled?: boolean
  formatOptionLabel?(option: Option, meta: { context: 'menu' | 'value' }): ReactNode
  formatGroupLabel?(group: SelectGroup<Option>): ReactNode
  noOptionsMessage?(question: { inputValue: string }): ReactNode
  /** Replaces how a multiple select renders its chosen options. */
  components?: { MultiValue?: ComponentType<SelectChipProps<Option>> }
  /** Called when the member scrolls to the end of the list. */
  loadMore?(): void
  /** Whether the menu closes when something else scrolls. A function is called for each scroll event. */
  closeMenuOnScroll?: boolean | ((event: Event) => boolean)
  /** Call `preventDefault` on the event to keep the select from handling the key. */
  onKeyDown?(event: KeyboardEvent<HTMLInputElement>): void
  onFocus?: ComponentProps<'input'>['onFocus']
  onBlur?: ComponentProps<'input'>['onBlur']
  /**
   * These have no effect any more. They kept the menu from being clipped, but now it is above the page and flips at
   * the edge of the window.
   */
  isMenuOptionFixed?: boolean
  isPortal?: boolean
  menuPlacement?: 'auto' | 'bottom' | 'top'
}
