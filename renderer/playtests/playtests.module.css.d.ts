declare const styles: Readonly<Record<'course' | 'tracks' | 'row', string>>
export default styles
