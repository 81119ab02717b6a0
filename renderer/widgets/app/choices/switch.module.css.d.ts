/**
 * Types the three class names that the switch uses.
 */
declare const styles: Readonly<Record<'switchWrapper' | 'switch' | 'slider', string>>
export default styles
