import { useCombobox } from 'downshift'
import { useEffectEvent, useLayoutEffect } from 'react'
import type { ComponentProps, KeyboardEvent, MouseEvent } from 'react'

const { InputChange, InputClick } = useCombobox.stateChangeTypes

interface PickerOptions<Option> {
  /** What the open list offers, in its order. */
  options: readonly Option[]
  /** What stands in the field. */
  text: string
  isDisabled?(option: Option): boolean
  onPick(option: Option): void
  /** Marks the row with this place as soon as the list opens, so that Enter takes it. */
  firstMarked?: number | undefined
  /**
   * The place of the row that the typed text means. It is -1 while an owner that searches by itself still shows rows of
   * an older text, which Enter must not take.
   */
  meant?: number | undefined
  /** Whether typing this text opens the list, or closes it. */
  opensFor?(text: string): boolean
  /** The list stays open after a choice. */
  staysOpen?: boolean | undefined
  /** Forces the list open or closed. */
  isOpen?: boolean | undefined
}

/**
 * A field in which the member types, and the list of options that belongs to it. The focus never leaves the field:
 * the keys mark a row and keep it in sight, and Enter picks it.
 */
export function useOptionPicker<Option>(settings: PickerOptions<Option>) {
  const { options, text, onPick, meant, firstMarked = meant } = settings
  const { isDisabled = () => false, opensFor = () => true, staysOpen = false } = settings
  const list = useCombobox<Option>({
    items: [...options],
    isItemDisabled: isDisabled,
    inputValue: text,
    defaultHighlightedIndex: firstMarked,
    // What is chosen is the owner's, who may also take the same option twice.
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

  // When it opens, the list marks a row by itself.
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
    /** For the element around the field: presses on it leave the list open. */
    boxRef: list.getToggleButtonProps().ref as (box: HTMLElement | null) => void,
    getInputProps: (props: ComponentProps<'input'>) => ({
      ...list.getInputProps({
        ...props,
        onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
          props.onKeyDown?.(event)
          // The owner has taken the key for itself.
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
      // The field keeps the focus while the scroll bar is used.
      onMouseDown: (event: MouseEvent) => event.preventDefault(),
    },
    /** Rows are picked by a click, or already when the pointer is pressed on them. */
    getOptionProps(option: Option, isChosen: boolean, by: 'onClick' | 'onMouseDown' = 'onClick') {
      const pick = isDisabled(option) ? undefined : () => onPick(option)
      return {
        ...list.getItemProps({ item: option, index: options.indexOf(option), [by]: pick }),
        'aria-selected': isChosen,
      }
    },
  }
}
