declare const styles: Readonly<Record<'page' | 'unseen' | 'content' | 'foot', string>>
export default styles
