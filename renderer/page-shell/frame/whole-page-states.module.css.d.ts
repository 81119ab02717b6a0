declare const styles: Readonly<Record<'whole' | 'buttons' | 'window' | 'strip', string>>
export default styles
