/**
 * Types the class names that the radio button and its group import.
 */
declare const styles: Readonly<Record<'radio' | 'radioButton' | 'checked' | 'disabled' | 'group', string>>
export default styles
