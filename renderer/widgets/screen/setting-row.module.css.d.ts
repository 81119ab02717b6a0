/**
 * Types the class names for setting rows and their lines.
 */
declare const styles: Readonly<Record<'row' | 'head' | 'line' | 'hasField' | 'texts' | 'control', string>>
export default styles
