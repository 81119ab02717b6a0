/**
 * Types the class names, so that unknown ones fail to compile.
 */
declare const styles: Readonly<Record<'notification' | 'icon', string>>
export default styles
