/**
 * Types the class names used by the clock popup and its columns.
 */
declare const styles: Readonly<Record<'clock' | 'column', string>>
export default styles
