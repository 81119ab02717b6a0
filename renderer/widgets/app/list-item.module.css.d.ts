/**
 * Types the list item's class names, so a misspelt one fails to compile.
 */
declare const styles: Readonly<Record<'item' | 'clickable' | 'title' | 'texts' | 'subtitle', string>>
export default styles
