/**
 * Types the classes for the row, its dots and the small size.
 */
declare const styles: Readonly<Record<'dots' | 'dot' | 'sm', string>>
export default styles
