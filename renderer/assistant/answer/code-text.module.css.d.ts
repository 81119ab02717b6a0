declare const styles: Readonly<Record<'code' | 'numbers', string>>
export default styles
