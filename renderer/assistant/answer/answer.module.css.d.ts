declare const styles: Readonly<Record<'answer' | 'table' | 'code', string>>
export default styles
