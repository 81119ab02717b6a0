/**
 * Types the class names, including the `look` values used as keys.
 */
declare const styles: Readonly<
  Record<'box' | 'title' | 'list' | 'row' | 'small' | 'ruled' | 'figures', string>
>
export default styles
