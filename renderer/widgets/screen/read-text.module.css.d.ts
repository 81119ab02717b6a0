/**
 * Types the two class names that the text box combines.
 */
declare const styles: Readonly<Record<'text' | 'isCode', string>>
export default styles
