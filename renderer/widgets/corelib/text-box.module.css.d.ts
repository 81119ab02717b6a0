/**
 * Types the style sheet's single class, so other names fail to compile.
 */
declare const styles: Readonly<Record<'messageBox', string>>
export default styles
