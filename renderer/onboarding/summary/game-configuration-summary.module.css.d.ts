declare const styles: Readonly<Record<'summary' | 'body' | 'group' | 'row' | 'bar' | 'back', string>>
export default styles
