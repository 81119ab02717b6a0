declare const styles: Readonly<Record<'wordmark' | 'sign', string>>
export default styles
