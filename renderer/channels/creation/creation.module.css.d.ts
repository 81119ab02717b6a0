declare const styles: Readonly<Record<'note' | 'choice', string>>
export default styles
