declare const styles: Readonly<Record<'column' | 'namespace' | 'added' | 'result', string>>
export default styles
