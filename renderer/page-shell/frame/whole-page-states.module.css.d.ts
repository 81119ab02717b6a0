declare const styles: Readonly<Record<'whole' | 'window' | 'strip', string>>
export default styles
