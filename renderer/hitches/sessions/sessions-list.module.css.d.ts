declare const styles: Readonly<Record<'status' | 'id' | 'figure' | 'build' | 'time' | 'quiet', string>>
export default styles
