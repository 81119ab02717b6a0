declare const styles: Readonly<Record<'progress' | 'spinner' | 'failed' | 'buttons', string>>
export default styles
