/** Both kits use the same select. */
export {
  defaultSelectOptionValue,
  LoadMoreOption,
  MenuPosition,
  OptionComponent,
  SelectInput,
} from '../../corelib/selects/select-input.tsx'
