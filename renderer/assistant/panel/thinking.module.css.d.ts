declare const styles: Readonly<Record<'thinking' | 'dots' | 'count', string>>
export default styles
