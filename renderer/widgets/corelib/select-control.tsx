import './select.css'
import ReactSelect, { components } from 'react-select'
import type { GroupBase, OptionProps, Props as ReactSelectProps } from 'react-select'
import CreatableSelect from 'react-select/creatable'

import { Enum, type NameOf } from '../../../shared/core/enum.ts'
import { hideTooltips, isOverflowing, PopupTooltip } from '../../foundation/overlay/overlay.ts'
import { CheckIcon, CloseIcon } from '../../icons/app/app-icons.ts'
import { ChevronIcon } from '../../icons/core/core-icons.ts'
import { textOf } from './text-of.ts'
import { ThreeDotsLoading } from './three-dots-loading.tsx'

export const MenuPosition = Enum('fixed', 'absolute')
export type MenuPosition = NameOf<typeof MenuPosition>

export interface SelectOption {
  label?: string
  value?: unknown
}

const LOAD_MORE = 'load more'

/** Drawn as a loading row, which cannot be chosen. */
export const LoadMoreOption = { label: LOAD_MORE, value: LOAD_MORE }

export const defaultSelectOptionValue = [{ label: '', value: '' }]

const OPTION_TOOLTIP_ID = 'optionTooltip'

type NativeProps<Option> = Omit<ReactSelectProps<Option, boolean, GroupBase<Option>>, 'isMulti'>

/** What the select inputs of both kits take. Everything else goes to the control unchanged. */
export interface SelectControlProps<Option> extends NativeProps<Option> {
  disabled?: boolean
  isMultiSelect?: boolean
  /** The member may type values that are not in the list. */
  creatableSelect?: boolean
  /** Takes the clear control out of a creatable select. */
  isCreatableOptionsDisabled?: boolean
  /** Forces the menu of a creatable select open or closed. */
  isMenuOpen?: boolean
  isMenuOptionFixed?: boolean
  /** Called when the list is scrolled to its end. */
  loadMore?(): void
}

type OwnProps = SelectControlProps<unknown> & { hasIndicator?: boolean }

/** The chosen look, texts and tooltips around the select package. */
export function SelectControl<Option extends SelectOption>(
  props: SelectControlProps<Option> & Pick<OwnProps, 'hasIndicator'>,
) {
  const { disabled, isMultiSelect = false, creatableSelect, isCreatableOptionsDisabled, ...others } = props
  const { isMenuOpen, isMenuOptionFixed, loadMore, onChange, hasIndicator = true, ...native } = others
  const isBare = creatableSelect && isCreatableOptionsDisabled
  const shared: ReactSelectProps<Option, boolean> = {
    unstyled: true,
    classNamePrefix: 'select',
    placeholder: '',
    blurInputOnSelect: true,
    isMulti: isMultiSelect,
    isOptionDisabled: ({ label }) => label === LOAD_MORE,
    onMenuScrollToBottom: loadMore && (() => loadMore()),
    ...native,
    isDisabled: disabled ?? native.isDisabled,
    onChange: (value, action) => {
      hideTooltips()
      onChange?.(value, action)
    },
    components: {
      Option: OptionComponent,
      DropdownIndicator: hasIndicator ? DropdownMark : null,
      IndicatorSeparator: null,
      LoadingIndicator: () => <ThreeDotsLoading loadingSize="sm" />,
      ClearIndicator: isBare ? undefined : ClearMark,
      ...native.components,
    },
  }
  return (
    <>
      {creatableSelect ? (
        <CreatableSelect
          {...shared}
          {...(isMenuOpen !== undefined && { menuIsOpen: isMenuOpen })}
          {...(isBare && { isClearable: false })}
        />
      ) : (
        <ReactSelect
          {...shared}
          menuPosition={isMenuOptionFixed ? MenuPosition.fixed : MenuPosition.absolute}
        />
      )}
      <PopupTooltip id={OPTION_TOOLTIP_ID} getContent={(text) => text} isShownFor={isLabelCut} />
    </>
  )
}

const isLabelCut = (row: Element): boolean => isOverflowing(row.querySelector('.selectOptionLabel'))

/** One row of the list, whose whole label shows in a tooltip when it is cut off. */
export function OptionComponent<Option extends SelectOption>(props: OptionProps<Option, boolean>) {
  const { data, children, isSelected, innerProps } = props
  if (data.label === LOAD_MORE) {
    return (
      <div className="selectLoadMore">
        <ThreeDotsLoading loadingSize="sm" />
      </div>
    )
  }
  const anchor = { 'data-for': OPTION_TOOLTIP_ID, 'data-tip': data.label ?? textOf(children) }
  return (
    <components.Option {...props} innerProps={{ ...innerProps, ...anchor }}>
      <span className="selectOptionLabel">{children}</span>
      {isSelected && <CheckIcon size={16} />}
    </components.Option>
  )
}

const DropdownMark: typeof components.DropdownIndicator = (props) => (
  <components.DropdownIndicator {...props}>
    <ChevronIcon size={14} useDefaultColor={false} />
  </components.DropdownIndicator>
)

const ClearMark: typeof components.ClearIndicator = (props) => (
  <components.ClearIndicator {...props}>
    <CloseIcon size={14} />
  </components.ClearIndicator>
)
