/**
 * Limits the class names of the style sheet to this union.
 */
declare const styles: Readonly<Record<'tall' | 'modes' | 'pictured' | 'file' | 'link' | 'heading', string>>
export default styles
