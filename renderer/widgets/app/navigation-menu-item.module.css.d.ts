/**
 * Types the three class names of this stylesheet; another name is a type error.
 */
declare const styles: Readonly<
  Record<'navigationMenuItemContainer' | 'navigationMenuItemGameItem' | 'active', string>
>
export default styles
