declare const styles: Readonly<Record<'lines' | 'first' | 'second' | 'isValue', string>>
export default styles
