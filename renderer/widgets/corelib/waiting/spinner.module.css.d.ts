/**
 * Types the spinner's classes, including those looked up by size and position.
 */
declare const styles: Readonly<
  Record<'spinner' | 'center' | 'md' | 'spinnerIcon' | 'lg' | 'xl' | 'text' | 'muted' | 'sm' | 'spin', string>
>
export default styles
