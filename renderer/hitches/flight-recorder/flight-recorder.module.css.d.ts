/**
 * Types the one class name around the selected hitch's details.
 */
declare const styles: Readonly<Record<'chosen', string>>
export default styles
