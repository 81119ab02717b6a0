/**
 * Types the style sheet's class names. `DEV` and `STG` equal the tag's texts, which index this
 * record.
 */
declare const styles: Readonly<Record<'logo' | 'tag' | 'square' | 'DEV' | 'STG', string>>
export default styles
