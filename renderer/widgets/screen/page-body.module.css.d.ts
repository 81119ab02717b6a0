declare const styles: Readonly<Record<'page' | 'content' | 'foot', string>>
export default styles
