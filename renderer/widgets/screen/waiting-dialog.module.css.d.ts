declare const styles: Readonly<Record<'waiting' | 'body', string>>
export default styles
