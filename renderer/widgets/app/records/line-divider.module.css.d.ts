/**
 * Types the class names for the divider and its paddings.
 */
declare const styles: Readonly<Record<'lineDivider' | 'padded16' | 'paddedBottom16' | 'paddedTop16', string>>
export default styles
