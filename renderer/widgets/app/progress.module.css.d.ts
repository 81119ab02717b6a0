/**
 * Types the class names of the progress bar's style sheet for imports.
 */
declare const styles: Readonly<Record<'progress' | 'filled' | 'defaultFill', string>>
export default styles
