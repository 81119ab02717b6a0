/**
 * Lists the class names that the channel header may use.
 */
declare const styles: Readonly<Record<'header' | 'name' | 'turned' | 'alert' | 'members', string>>
export default styles
