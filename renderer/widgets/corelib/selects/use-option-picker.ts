import { useCombobox } from 'downshift'
import { useEffectEvent, useLayoutEffect } from 'react'
import type { ComponentProps, KeyboardEvent, MouseEvent } from 'react'

const { InputChange, InputClick } = useCombobox.stateChangeTypes

interface PickerOptions<Option> {
  /** The options in the open list, in their order. */
  options: readonly Option[]
  /** The text in the field. */
  text: string
  isDisabled?(option: Option): boolean
  onPick(option: Option): void
  /** The index of the row that is highlighted when the list opens, so that Enter chooses it. */
  firstMarked?: number | undefined
  /**
   * The index of the row that matches the typed text. -1 while an owner that does its own search still shows rows for
   * an older text, which Enter must not choose.
   */
  meant?: number | undefined
  /** Whether the list is open or closed after this text was typed. */
  opensFor?(text: string): boolean
  /** Keeps the list open after a choice. */
  staysOpen?: boolean | undefined
  /** Forces the list to be open or closed. */
  isOpen?: boolean | undefined
}

/**
 * A text field with a list of options. The focus always stays in the field: the arrow keys highlight a row and scroll
 * to it, and Enter chooses it.
 */
export function useOptionPicker<Option>(settings: PickerOptions<Option>) {
  const { options, text, onPick, meant, firstMarked = meant } = settings
  const { isDisabled = () => false, opensFor = () => true, staysOpen = false } = settings
  const list = useCombobox<Option>({
    items: [...options],
    isItemDisabled: isDisabled,
    inputValue: text,
    defaultHighlightedIndex: firstMarked,
    // The owner stores the choice, and may accept the same option twice.
    selectedItem: null,
    stateReducer(state, { type, changes }) {
      if (type === InputClick) return state
      if (type === InputChange) return { ...changes, isOpen: opensFor(changes.inputValue ?? '') }
      const isPick = changes.selectedItem !== undefined && changes.selectedItem !== null
      return { ...changes, selectedItem: null, isOpen: isPick && staysOpen ? true : changes.isOpen }
    },
  })
  const isOpen = settings.isOpen ?? list.isOpen
  const marked = options[list.highlightedIndex]

  // Downshift highlights a row only when the list opens, not when the text changes.
  const markAnew = useEffectEvent(() => {
    if (isOpen && firstMarked !== undefined) list.setHighlightedIndex(firstMarked)
  })
  useLayoutEffect(() => markAnew(), [text, meant])

  function pickByKey(event: KeyboardEvent) {
    if (event.key === 'Escape' && isOpen) event.stopPropagation()
    if (event.key !== 'Enter' || event.nativeEvent.isComposing || !isOpen || marked === undefined) return
    event.preventDefault()
    onPick(marked)
  }

  return {
    isOpen,
    marked,
    open: list.openMenu,
    close: list.closeMenu,
    mark: list.setHighlightedIndex,
    /** For the element around the field: clicks on it do not close the list. */
    boxRef: list.getToggleButtonProps().ref as (box: HTMLElement | null) => void,
    getInputProps: (props: ComponentProps<'input'>) => ({
      ...list.getInputProps({
        ...props,
        onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
          props.onKeyDown?.(event)
          // The owner has already handled this key.
          if (event.defaultPrevented) Object.assign(event.nativeEvent, { preventDownshiftDefault: true })
          else pickByKey(event)
        },
        onBlur(event) {
          props.onBlur?.(event)
          list.closeMenu()
        },
      }),
      'aria-expanded': isOpen,
      // The owner may keep the list closed.
      ...(!isOpen && { 'aria-activedescendant': undefined }),
      'aria-labelledby': undefined,
    }),
    menuProps: {
      ...list.getMenuProps({}, { suppressRefError: true }),
      'aria-labelledby': undefined,
      // Keeps the focus in the field while the scroll bar is used.
      onMouseDown: (event: MouseEvent) => event.preventDefault(),
    },
    /** Rows are chosen on click, or with `onMouseDown` as soon as the pointer is pressed. */
    getOptionProps(option: Option, isChosen: boolean, by: 'onClick' | 'onMouseDown' = 'onClick') {
      const pick = isDisabled(option) ? undefined : () => onPick(option)
      return {
        ...list.getItemProps({ item: option, index: options.indexOf(option), [by]: pick }),
        'aria-selected': isChosen,
      }
    },
  }
}
