/**
 * Limits the class names of the style sheet to this union.
 */
declare const styles: Readonly<Record<'name' | 'help' | 'used' | 'size' | 'time' | 'period', string>>
export default styles
