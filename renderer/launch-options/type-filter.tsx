import { Enum } from '../../shared/core/enum.ts'
import type { NameOf } from '../../shared/core/enum.ts'
import { isPowerUser } from '../foundation/roles/roles.ts'
import { useMember } from '../foundation/state/state.ts'
import { t } from '../texts/texts.ts'
import { ChoiceMenu } from '../widgets/screen/screen.ts'

const OptionTypes = Enum('all', 'local', 'global')
export type PresetType = NameOf<typeof OptionTypes>

const capitalise = (name: string): string => name.charAt(0).toUpperCase() + name.slice(1)

interface TypeFilterProps {
  value: PresetType
  onChange(type: PresetType): void
}

export function TypeFilter({ value, onChange }: TypeFilterProps) {
  const { roles } = useMember().user
  const types = Object.values(OptionTypes).filter((type) => type !== 'global' || isPowerUser(roles))
  return (
    <ChoiceMenu
      name={t('AppComponent.launchArgumentsDialog.filter.select.type') + capitalise(value)}
      options={types.map((type) => ({ value: type, label: capitalise(type) }))}
      value={value}
      onChoose={onChange}
    />
  )
}
