/**
 * Types the stylesheet's class names, so a misspelt one fails to compile.
 */
declare const styles: Readonly<
  Record<'checkboxWrapper' | 'checked' | 'disabled' | 'loading' | 'spinner', string>
>
export default styles
