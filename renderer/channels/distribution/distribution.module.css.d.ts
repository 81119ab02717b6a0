/**
 * Lists the class names that the distribution page may use.
 */
declare const styles: Readonly<Record<'tabs' | 'content' | 'cards', string>>
export default styles
