/**
 * Types the page's class names; `isWithin` is added to `foot` by `PageFoot`.
 */
declare const styles: Readonly<Record<'page' | 'unseen' | 'content' | 'foot' | 'isWithin', string>>
export default styles
