/**
 * Types the class names that the stylesheet offers to the menu entries.
 */
declare const styles: Readonly<
  Record<
    'navigationMenuItemContainer' | 'navigationMenuItemGameItem' | 'active' | 'shell' | 'subItem',
    string
  >
>
export default styles
