/**
 * Types the class names; `info`, `warning` and `error` match the box variants.
 */
declare const styles: Readonly<
  Record<'messageBox' | 'message' | 'title' | 'info' | 'warning' | 'error', string>
>
export default styles
