/**
 * Types the class names for a notice and its optional parts.
 */
declare const styles: Readonly<Record<'notice' | 'title' | 'message' | 'action', string>>
export default styles
