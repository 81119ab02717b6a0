/**
 * Types the one class name of the log filter's stylesheet.
 */
declare const styles: Readonly<Record<'logFilter', string>>
export default styles
