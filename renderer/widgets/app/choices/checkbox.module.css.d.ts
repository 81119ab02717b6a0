/**
 * Lists the class names that the checkbox may read as strings.
 */
declare const styles: Readonly<
  Record<'checkboxWrapper' | 'checked' | 'partly' | 'disabled' | 'loading' | 'bar' | 'dots', string>
>
export default styles
