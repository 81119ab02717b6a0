declare const styles: Readonly<Record<'mark' | 'code', string>>
export default styles
