/**
 * Types the class names for a row, clickable or not.
 */
declare const styles: Readonly<Record<'item' | 'clickable', string>>
export default styles
