declare const styles: Readonly<Record<'question' | 'note' | 'buttons', string>>
export default styles
