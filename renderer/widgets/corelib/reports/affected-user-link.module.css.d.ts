/**
 * Types the one class name of the affected user link's stylesheet.
 */
declare const styles: Readonly<Record<'link', string>>
export default styles
