/**
 * Types the class names for the list, its items and handles.
 */
declare const styles: Readonly<Record<'list' | 'separator' | 'item' | 'handle', string>>
export default styles
