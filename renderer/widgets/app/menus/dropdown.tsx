/** The dropdown of both kits. */
export {
  Dropdown,
  DropdownContent,
  DropdownItem,
  DropdownLabel,
  DropdownToggle,
} from '../../corelib/menus/dropdown.tsx'
