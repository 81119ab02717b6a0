/**
 * Types the class names shared by the section heading and the filter bar.
 */
declare const styles: Readonly<Record<'section' | 'note' | 'right' | 'search' | 'filters', string>>
export default styles
