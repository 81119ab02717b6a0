/**
 * Types the one class name that the confirmation dialogs share.
 */
declare const styles: Readonly<Record<'confirmationDialog', string>>
export default styles
