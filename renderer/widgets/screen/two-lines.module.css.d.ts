declare const styles: Readonly<Record<'lines' | 'first' | 'second', string>>
export default styles
