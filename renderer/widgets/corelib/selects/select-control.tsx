import './select.css'
import { useRef } from 'react'

import { Enum, type NameOf } from '../../../../shared/core/enum.ts'
import { SelectField } from './select-field.tsx'
import { SelectMenu } from './select-menu.tsx'
import type { SelectOption } from './select-options.ts'
import type { SelectControlProps } from './select-props.ts'
import { useSelect } from './use-select.ts'

export const MenuPosition = Enum('fixed', 'absolute')
export type MenuPosition = NameOf<typeof MenuPosition>

/** A choice of one or several options, which members can find by typing. */
export function SelectControl<Option extends SelectOption>(props: SelectControlProps<Option>) {
  const select = useSelect(props)
  const control = useRef<HTMLDivElement>(null)
  const isOff = props.disabled ?? props.isDisabled ?? false
  const isOpen = select.picker.isOpen && !isOff

  function keepBox(box: HTMLDivElement | null) {
    control.current = box
    select.picker.boxRef(box)
  }
  return (
    <>
      <SelectField props={props} select={select} boxRef={keepBox} isOpen={isOpen} isOff={isOff} />
      {isOpen && <SelectMenu props={props} select={select} control={control} />}
    </>
  )
}
