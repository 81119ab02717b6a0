import { useState } from 'react'

import { Enum } from '../../shared/core/enum.ts'
import type { NameOf } from '../../shared/core/enum.ts'
import { isPowerUser } from '../foundation/roles/roles.ts'
import { useMember } from '../foundation/state/state.ts'
import { t } from '../texts/texts.ts'
import { Dropdown, DropdownContent, DropdownItem } from '../widgets/app/dropdown.tsx'

const OptionTypes = Enum('all', 'local', 'global')
export type PresetType = NameOf<typeof OptionTypes>

const capitalise = (name: string): string => name.charAt(0).toUpperCase() + name.slice(1)

interface TypeFilterProps {
  value: PresetType
  onChange(type: PresetType): void
}

export function TypeFilter({ value, onChange }: TypeFilterProps) {
  const { roles } = useMember().user
  const [isOpen, setIsOpen] = useState(false)
  const types = Object.values(OptionTypes).filter((type) => type !== 'global' || isPowerUser(roles))
  return (
    <Dropdown
      withBorder
      isOpen={isOpen}
      toggle={() => setIsOpen(!isOpen)}
      dropdownToggle={t('AppComponent.launchArgumentsDialog.filter.select.type') + capitalise(value)}
      dropdownContent={
        <DropdownContent>
          {types.map((type) => (
            <DropdownItem
              key={type}
              isSelected={type === value}
              onClick={() => {
                onChange(type)
                setIsOpen(false)
              }}
            >
              {capitalise(type)}
            </DropdownItem>
          ))}
        </DropdownContent>
      }
    />
  )
}
