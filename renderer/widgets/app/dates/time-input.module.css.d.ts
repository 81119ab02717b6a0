/**
 * Types the class names of the time input's stylesheet, so that a misspelt one fails to compile.
 */
declare const styles: Readonly<Record<'timeInput' | 'steps' | 'notAllowed', string>>
export default styles
