/**
 * Types the class names of the drawer's dialog and header.
 */
declare const styles: Readonly<Record<'ground' | 'drawer' | 'head' | 'title' | 'facts', string>>
export default styles
