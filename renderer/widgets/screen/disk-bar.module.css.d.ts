/**
 * Types the class names with which the disk bar and its legend are drawn.
 */
declare const styles: Readonly<Record<'disk' | 'bar' | 'part' | 'free' | 'legend', string>>
export default styles
