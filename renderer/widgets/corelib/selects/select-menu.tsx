import clsx from 'clsx'
import { useEffect, useEffectEvent, useRef } from 'react'
import type { ComponentProps, ReactNode, RefObject } from 'react'

import { Floating } from '../../../foundation/overlay/overlay.ts'
import { CheckIcon } from '../../../icons/app/app-icons.ts'
import { t } from '../../../texts/texts.ts'
import { MenuList } from '../menus/menu-list.tsx'
import { isLoadMore } from './select-options.ts'
import type { SelectOption } from './select-options.ts'
import type { SelectControlProps } from './select-props.ts'
import { ThreeDotsLoading } from '../waiting/three-dots-loading.tsx'
import type { Select } from './use-select.ts'

interface SelectMenuProps<Option extends SelectOption> {
  props: SelectControlProps<Option>
  select: Select<Option>
  control: RefObject<HTMLDivElement | null>
}

export function SelectMenu<Option extends SelectOption>({ props, select, control }: SelectMenuProps<Option>) {
  const { picker, offered, created, text } = select
  const list = useRef<HTMLDivElement>(null)
  useScrollElsewhere(list, (event) => {
    const { closeMenuOnScroll = false } = props
    if (typeof closeMenuOnScroll === 'function' ? closeMenuOnScroll(event) : closeMenuOnScroll) picker.close()
  })

  function labelOf(option: Option): ReactNode {
    if (option === created) return `Create “${text.trim()}”`
    return props.formatOptionLabel?.(option, { context: 'menu' }) ?? option.label
  }

  return (
    <Floating ref={list} anchor={control} className="select__menu isAsWide">
      <MenuList
        {...picker.menuProps}
        className="select__menu-list"
        note={offered.length === 0 && noteOf(props, text)}
        onReachEnd={props.loadMore}
      >
        {offered.map((group, index) => (
          <div key={index} role="group">
            {group.label && (
              <div className="menuHeading">{props.formatGroupLabel?.(group) ?? group.label}</div>
            )}
            {group.options.map((option) => (
              <OptionComponent
                key={String(option.value)}
                {...(!isLoadMore(option) && picker.getOptionProps(option, select.isChosen(option)))}
                data={option}
                isFocused={option === picker.marked}
              >
                {labelOf(option)}
              </OptionComponent>
            ))}
          </div>
        ))}
      </MenuList>
    </Floating>
  )
}

function noteOf<Option>(
  { isLoading, noOptionsMessage }: SelectControlProps<Option>,
  text: string,
): ReactNode {
  if (isLoading) return <ThreeDotsLoading loadingSize="sm" />
  return noOptionsMessage ? noOptionsMessage({ inputValue: text }) : t('AppComponent.noResultsFound')
}

interface OptionProps extends ComponentProps<'div'> {
  data: SelectOption
  /** Highlighted by the arrow keys or the pointer. */
  isFocused?: boolean
}

/** A row of the list. */
export function OptionComponent({ data, isFocused, children, ...attributes }: OptionProps) {
  if (isLoadMore(data)) {
    return (
      <div className="menuNote selectLoadMore">
        <ThreeDotsLoading loadingSize="sm" />
      </div>
    )
  }
  const isSelected = attributes['aria-selected'] === true
  return (
    <div
      {...attributes}
      className={clsx(
        'menuRow select__option',
        isFocused && 'isMarked',
        isSelected && 'isSelected',
        attributes['aria-disabled'] === true && 'isDisabled',
      )}
    >
      <span className="menuRowText">{children}</span>
      {isSelected && <CheckIcon size={16} />}
    </div>
  )
}

function useScrollElsewhere(box: RefObject<HTMLElement | null>, onScroll: (event: Event) => void) {
  const tell = useEffectEvent((event: Event) => {
    if (!(event.target instanceof Node && box.current?.contains(event.target))) onScroll(event)
  })
  useEffect(() => {
    const onMove = (event: Event) => tell(event)
    document.addEventListener('scroll', onMove, { capture: true, passive: true })
    return () => document.removeEventListener('scroll', onMove, { capture: true })
  }, [])
}
