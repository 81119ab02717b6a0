/**
 * Lists the class names that the radio and its group share.
 */
declare const styles: Readonly<
  Record<'radio' | 'radioButton' | 'checked' | 'disabled' | 'group' | 'column', string>
>
export default styles
