/**
 * Types the class names of the change confirmation's stylesheet.
 */
declare const styles: Readonly<Record<'confirmationDialog' | 'question', string>>
export default styles
