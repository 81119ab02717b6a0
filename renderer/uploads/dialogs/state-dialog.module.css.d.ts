declare const styles: Readonly<Record<'state' | 'failed' | 'sign', string>>
export default styles
