declare const styles: Readonly<Record<'picture' | 'message', string>>
export default styles
