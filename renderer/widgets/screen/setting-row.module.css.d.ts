declare const styles: Readonly<Record<'row' | 'head' | 'line' | 'texts' | 'control', string>>
export default styles
