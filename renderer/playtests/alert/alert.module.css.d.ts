declare const styles: Readonly<Record<'countdown' | 'dates' | 'later', string>>
export default styles
