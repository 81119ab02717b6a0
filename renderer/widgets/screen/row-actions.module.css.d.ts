/**
 * Types the one class name that wraps a row's buttons.
 */
declare const styles: Readonly<Record<'actions', string>>
export default styles
