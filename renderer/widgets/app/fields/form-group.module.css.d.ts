/**
 * Types the one class name that FormGroup puts on its element.
 */
declare const styles: Readonly<Record<'formGroup', string>>
export default styles
