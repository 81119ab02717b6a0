/** Both kits use the same dropdown. */
export {
  Dropdown,
  DropdownContent,
  DropdownItem,
  DropdownLabel,
  DropdownToggle,
} from '../../corelib/menus/dropdown.tsx'
