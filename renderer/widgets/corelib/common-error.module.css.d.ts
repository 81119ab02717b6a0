declare const styles: Readonly<Record<'panel' | 'title' | 'message' | 'action' | 'line', string>>
export default styles
