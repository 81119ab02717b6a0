declare const styles: Readonly<Record<'content' | 'cards', string>>
export default styles
