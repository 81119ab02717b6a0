/**
 * Types the stylesheet's class names, so that a misspelled one fails to compile.
 */
declare const styles: Readonly<Record<'line', string>>
export default styles
