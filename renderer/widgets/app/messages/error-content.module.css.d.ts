/**
 * Types the one class name that the error page's shell uses.
 */
declare const styles: Readonly<Record<'container', string>>
export default styles
