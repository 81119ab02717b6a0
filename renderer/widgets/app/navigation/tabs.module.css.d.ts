/**
 * Types the two class names used by the app's Tabs.
 */
declare const styles: Readonly<Record<'tabs' | 'content', string>>
export default styles
