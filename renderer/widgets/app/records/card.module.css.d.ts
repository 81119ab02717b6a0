/**
 * Types the class names for a card and its parts.
 */
declare const styles: Readonly<Record<'card' | 'title' | 'header' | 'body' | 'footer', string>>
export default styles
