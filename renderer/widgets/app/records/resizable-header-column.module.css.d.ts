/**
 * Types the class names for a resizable header and its grip.
 */
declare const styles: Readonly<Record<'colResize' | 'resizeDivider', string>>
export default styles
