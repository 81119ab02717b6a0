declare const styles: Readonly<Record<'steps' | 'isReached' | 'content' | 'footer' | 'exit', string>>
export default styles
