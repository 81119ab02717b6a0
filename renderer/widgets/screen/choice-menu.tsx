/*
 * Builds a dropdown from a list of options and reports the chosen value to its parent. The parent
 * owns the choice and passes it back as `value`; only whether the menu is open is kept here.
 */
import { useState } from 'react'
import type { ReactNode } from 'react'

import { CLICK_DATA_ATTRIBUTE } from '../../foundation/vocabulary/click-data.ts'
import { Dropdown, DropdownContent, DropdownItem } from '../corelib/menus/dropdown.tsx'

export interface Choice<Value extends string> {
  /**
   * Doubles as the React key, so it must be unique among the options.
   */
  value: Value
  label: string
  clickData?: string
}

interface ChoiceMenuProps<Value extends string> {
  /** Shown on the closed menu: usually its name and the current choice. */
  name: ReactNode
  options: readonly Choice<Value>[]
  value: Value
  onChoose(value: Value): void
  clickData?: string
  disabled?: boolean
  className?: string | undefined
  itemClassName?: string | undefined
}

/** A menu above a list, in which the member chooses one of a few options. */
export function ChoiceMenu<Value extends string>(props: ChoiceMenuProps<Value>) {
  // Renamed because each option brings its own `value` below. What remains in `menu` goes to the
  // dropdown unchanged.
  const { name, options, value: chosen, onChoose, itemClassName, ...menu } = props
  const [isOpen, setIsOpen] = useState(false)
  return (
    <Dropdown
      withBorder
      {...menu}
      isOpen={isOpen}
      toggle={() => setIsOpen(!isOpen)}
      dropdownToggle={name}
      dropdownContent={
        <DropdownContent>
          {options.map(({ value, label, clickData }) => (
            <DropdownItem
              key={value}
              className={itemClassName}
              isSelected={value === chosen}
              onClick={() => {
                // Closes the menu for every click, even on the current choice, which is reported
                // again too.
                setIsOpen(false)
                onChoose(value)
              }}
              {...{ [CLICK_DATA_ATTRIBUTE]: clickData }}
            >
              {label}
            </DropdownItem>
          ))}
        </DropdownContent>
      }
    />
  )
}
