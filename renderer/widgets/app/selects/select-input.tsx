/** The select of both kits. */
export {
  defaultSelectOptionValue,
  LoadMoreOption,
  MenuPosition,
  OptionComponent,
  SelectInput,
} from '../../corelib/selects/select-input.tsx'
