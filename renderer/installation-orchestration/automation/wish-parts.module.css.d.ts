declare const styles: Readonly<Record<'group' | 'below' | 'time' | 'withNote', string>>
export default styles
