/**
 * Types the two class names that the sign-in dialogs use.
 */
declare const styles: Readonly<Record<'row' | 'site', string>>
export default styles
