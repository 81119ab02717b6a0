/**
 * Types the one class name that the remove button uses.
 */
declare const styles: Readonly<Record<'remove', string>>
export default styles
