/**
 * Types the class name of the search icon, used by both search fields.
 */
declare const styles: Readonly<Record<'searchIcon', string>>
export default styles
