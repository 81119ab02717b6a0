/**
 * Types the one class name that the copy button's style sheet offers.
 */
declare const styles: Readonly<Record<'copyIcon', string>>
export default styles
